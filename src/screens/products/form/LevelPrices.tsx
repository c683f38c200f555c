/*
 * Lists the price of each level for a product and lets the non-default ones be overridden.
 * levelRows works out the rows from the draft, and no copy is kept here: typing, undoing and
 * resetting each hand a full tiers map to onChange, and the parent's new draft brings the new
 * rows. The default level's amount is read-only.
 */
import { PixelRatio, View } from 'react-native';

import type { PriceLevel } from '@/client/products/priceLevels';
import type { ProductDraft } from '@/client/products/products';
import { Label } from '@/kit/fields/Label';
import { Money } from '@/kit/fields/Money';
import { linesOf } from '@/kit/letters';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { LevelBadge } from '@/screens/products/LevelBadge';

import { levelRows } from './pricing';
import { isUnreadable } from './productChecks';

interface LevelPricesProps {
  draft: ProductDraft;
  levels: readonly PriceLevel[];
  /**
   * Gets the complete map that replaces draft.tiers, not a patch. Merging it into the old map
   * would bring a reset level back.
   */
  onChange: (tiers: ProductDraft['tiers']) => void;
}

export function LevelPrices({ draft, levels, onChange }: LevelPricesProps) {
  const colors = useThemeColors();
  // Removes the level's key instead of blanking it, and builds a new object: tiers with a at 90
  // and b at 80, reset for a, leave b at 80 alone.
  const reset = (levelId: string) =>
    onChange(Object.fromEntries(Object.entries(draft.tiers).filter(([id]) => id !== levelId)));
  // Badge places count the non-default levels alone: for the default, A and B they are -1, 0 and
  // 1. indexOf compares by identity, so levelRows has to pass on the same level objects it was
  // given.
  const others = levels.filter(({ isDefault }) => !isDefault);
  // Widths grow with the system font scale, 104 becoming 156 at 1.5, so an amount keeps its room
  // when text is enlarged.
  return (
    <View style={{ gap: 5 }}>
      <Label text="Price levels" />
      <View style={{ borderRadius: 10, borderWidth: 1, borderColor: colors['color-border'] }}>
        {levelRows(draft, levels).map(({ level, price, note, typed }, index) => (
          <View
            key={level.id}
            style={{
              flexDirection: 'row',
              flexWrap: 'wrap',
              alignItems: 'center',
              justifyContent: 'flex-end',
              gap: 10,
              paddingVertical: 8,
              paddingHorizontal: 10,
              borderTopWidth: index === 0 ? 0 : 1,
              borderTopColor: colors['color-divider'],
            }}
          >
            <LevelBadge {...level} place={others.indexOf(level)} />
            <View style={{ flex: 1, minWidth: 72 * PixelRatio.getFontScale() }}>
              <Text size={13} weight="semibold" numberOfLines={linesOf(1)}>
                {level.name}
              </Text>
              <Text size={11} color="color-text-muted" numberOfLines={linesOf(1)}>
                {note}
              </Text>
            </View>
            {typed && (
              <Tappable accessibilityLabel={`Reset ${level.name} price`} hitSlop={12} onPress={() => reset(level.id)}>
                <Text size={12} weight="semibold" color="color-brand-strong">
                  Reset
                </Text>
              </Tappable>
            )}
            <View style={{ width: 104 * PixelRatio.getFontScale() }}>
              <Money
                small
                accessibilityLabel={`${level.name} price`}
                editable={!level.isDefault}
                bad={!level.isDefault && isUnreadable(price)}
                value={price}
                onChangeText={(text) => onChange({ ...draft.tiers, [level.id]: text })}
                undo={() => onChange(draft.tiers)}
              />
            </View>
          </View>
        ))}
      </View>
    </View>
  );
}
