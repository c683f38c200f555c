/*
 * Edits cost, markup, selling price, level prices, VAT class and an optional price ceiling as the
 * fourth step of the form. Text typed into cost, markup or price passes through typeCost,
 * typeMarkup or typePrice, whose result goes to set. On the next render figuresOf reads the draft
 * again and supplies the unit, pack, profit and ceiling test behind the labels, colours and pack
 * totals. The step keeps no amounts of its own, just whether the ceiling is unfolded.
 */
import { useState } from 'react';
import { PixelRatio, View } from 'react-native';

import type { PriceLevel } from '@/client/products/priceLevels';
import { chargesVat } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { Figure } from '@/kit/Figure';
import { ChoiceGroup } from '@/kit/controls/ChoiceGroup';
import { Money } from '@/kit/fields/Money';
import { Percent } from '@/kit/fields/Percent';
import { StepCard } from '@/kit/fields/StepCard';
import { Field } from '@/kit/fields/Field';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { peso } from '@/rules/fmt';

import { Disclosure } from './Disclosure';
import { LevelPrices } from './LevelPrices';
import { typeCost, typeMarkup, typePrice } from './pricing';
import { figuresOf, isUnreadable, priceRemark } from './productChecks';
import { RemarkLine } from './RemarkLine';
import type { StepProps } from './StepProps';
import { VAT_CHOICES, vatIn } from './vatChoices';

interface PricingStepProps extends StepProps {
  levels: readonly PriceLevel[];
}

export function PricingStep({ form, levels }: PricingStepProps) {
  const colors = useThemeColors();
  // Depends on the signed-in user and affects the VAT hint here, not the choices offered or the
  // class stored.
  const withVat = useTerminalAuth(({ user }) => chargesVat(user));
  const { draft, set, tried } = form;
  // Decided on mount, so a draft with a ceiling opens with it in view; typing later doesn't change
  // it.
  const [open, setOpen] = useState(draft.mrp !== '');
  const figures = figuresOf(draft);
  const { unit, pack, cost, price, profit, aboveCeiling } = figures;
  // An error from the form takes the place of the price remark below, so the field doesn't show
  // both messages.
  const refused = form.errorOf('sellingPrice');
  const { costPrice, markup, sellingPrice, priceLeads } = draft;
  // Captures the pricing fields as they are in this render and restores all four together. Cost,
  // markup and price depend on one another, so putting back just the text that was typed could
  // leave the others out of step with it.
  const undo = () => set({ costPrice, markup, sellingPrice, priceLeads });
  // The test for blanks waits until form.tried is set, whereas unreadable text is marked at once.
  // The ceiling below uses isUnreadable alone, because it may be left blank.
  const isBad = (text: string) => isUnreadable(text) || (tried && text.trim() === '');

  // A loss marks the selling price as bad: a profit of -5 does, while 0 or null doesn't. Pack
  // totals take a missing amount as 0, so a cost of 2.50 in a pack of 100 shows 250, and no cost
  // yet shows 0. A price above the ceiling gives the ceiling field a warning border but doesn't by
  // itself mark either field bad.
  return (
    <StepCard n={4} title="Pricing" sub="Enter your cost — we suggest a price from your markup">
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 12 }}>
        <View style={{ flex: 1, minWidth: 120 * PixelRatio.getFontScale() }}>
          <Field
            req
            label={`Cost / ${unit}`}
            hint={pack ? `Paying per ${pack.name}? Divide by ${pack.size}` : 'What you pay your supplier'}
          >
            <Money
              accessibilityLabel="Cost"
              bad={isBad(draft.costPrice)}
              value={draft.costPrice}
              onChangeText={(text) => set(typeCost(draft, text))}
              undo={undo}
            />
          </Field>
        </View>
        <View style={{ width: 84 * PixelRatio.getFontScale() }}>
          <Field label="Markup" hint={draft.priceLeads ? 'From your price' : 'Default 25%'}>
            <Percent
              accessibilityLabel="Markup percent"
              value={draft.markup}
              onChangeText={(text) => set(typeMarkup(draft, text))}
              undo={undo}
            />
          </Field>
        </View>
      </View>

      <Field req label={`Selling price / ${unit}`} error={refused}>
        <Money
          bold
          accessibilityLabel="Selling price"
          bad={isBad(draft.sellingPrice) || refused !== undefined || (profit !== null && profit < 0)}
          borderColor={colors['color-success']}
          value={draft.sellingPrice}
          onChangeText={(text) => set(typePrice(draft, text))}
          undo={undo}
        />
        {!refused && <RemarkLine {...priceRemark(figures)} />}
      </Field>

      {pack && (
        <View
          style={{
            flexDirection: 'row',
            flexWrap: 'wrap',
            columnGap: 14,
            rowGap: 2,
            padding: 10,
            borderRadius: 9,
            backgroundColor: colors['color-brand-soft'],
          }}
        >
          <Text size={11} weight="bold" color="color-brand-strong">
            {`PER ${pack.name} OF ${pack.size}`.toUpperCase()}
          </Text>
          <PackAmount label="Cost" amount={(cost ?? 0) * pack.size} />
          <PackAmount label="Sells for" amount={(price ?? 0) * pack.size} />
        </View>
      )}

      {levels.length > 0 && <LevelPrices draft={draft} levels={levels} onChange={(tiers) => set({ tiers })} />}

      <Field label="VAT on this product" hint={vatIn(draft.taxClass, withVat)?.meaning}>
        <ChoiceGroup options={VAT_CHOICES} value={draft.taxClass} onChange={(taxClass) => set({ taxClass })} />
      </Field>

      <Disclosure label="Price ceiling (SRP / MRP) — only if it applies" open={open} onPress={() => setOpen(!open)}>
        <View style={{ maxWidth: 240 }}>
          <Field label="Maximum retail price">
            <Money
              placeholder="No ceiling"
              bad={isUnreadable(draft.mrp)}
              borderColor={aboveCeiling ? colors['color-warning'] : undefined}
              value={draft.mrp}
              onChangeText={(mrp) => set({ mrp })}
            />
            <RemarkLine
              {...(aboveCeiling
                ? { text: 'Your selling price is above this ceiling', tone: 'warning' }
                : { text: 'The most this may be sold for' })}
            />
          </Field>
        </View>
      </Disclosure>
    </StepCard>
  );
}

/**
 * The amount arrives already multiplied for the whole pack.
 */
function PackAmount({ label, amount }: { label: string; amount: number }) {
  return (
    <Text size={12} color="color-text-muted">
      {`${label} `}
      <Figure size={12} weight="bold">
        {peso(amount)}
      </Figure>
    </Text>
  );
}
