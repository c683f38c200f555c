import { View } from 'react-native';

import {
  conditionOf,
  RETURN_CONDITIONS,
  type ReturnableLine,
  type ReturnDraft,
  type ReturnPick,
} from '@/client/orders/returns';
import { AlertText } from '@/kit/AlertText';
import { Card } from '@/kit/Card';
import { ChoiceGroup } from '@/kit/controls/ChoiceGroup';
import { capitalize } from '@/kit/detail/wording';
import { Stepper } from '@/kit/fields/Stepper';
import { Reachable } from '@/kit/Reachable';
import { Text } from '@/kit/Text';
import { useThemeColor } from '@/kit/theme/tokens';
import { fmt, peso } from '@/rules/fmt';
import { inUnits } from '@/rules/inUnits';

import { isBeyond, pickOf } from './returnDraft';

const CONDITIONS = RETURN_CONDITIONS.map((value) => ({ value, label: capitalize(value) }));

interface ReturnLineProps {
  line: ReturnableLine;
  draft: ReturnDraft;
  onPick: (pick: ReturnPick) => void;
}

/** A sold line, and how much of it is returned. */
export function ReturnLine({ line, draft, onPick }: ReturnLineProps) {
  const chosen = useThemeColor('color-brand');
  const { name, unit, unitPrice, returnable, quantity, lot } = line;
  const pick = pickOf(draft, line);
  const beyond = isBeyond(draft, line);
  const left = `${fmt.exactQty(returnable)} of ${inUnits(quantity, unit, fmt.exactQty)} returnable`;
  return (
    <Card style={[{ gap: 10, padding: 12 }, pick.qty > 0 && { borderColor: chosen }]}>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 10 }}>
        <View style={{ flex: 1, minWidth: 150, gap: 2 }}>
          <Text size={13.5} weight="semibold">
            {name}
          </Text>
          <Text size={12} color="color-text-muted">
            {[peso(unitPrice), left, lot && `lot ${lot}`].filter(Boolean).join(' · ')}
          </Text>
        </View>
        <Stepper
          of={name}
          min={0}
          max={returnable}
          bad={beyond}
          value={pick.qty}
          onChange={(qty) => onPick({ ...pick, qty })}
        />
      </View>
      {beyond && <AlertText>{`Only ${fmt.exactQty(returnable)} left to return.`}</AlertText>}
      {/* Always there: the sheet would grow upwards, away from a finger that taps several times. */}
      <Reachable reachable={pick.qty > 0} style={{ opacity: pick.qty > 0 ? 1 : 0.4 }}>
        <ChoiceGroup
          look="chips"
          label={`Condition of ${name}`}
          options={CONDITIONS}
          value={conditionOf(draft, pick)}
          onChange={(condition) => onPick({ ...pick, condition })}
        />
      </Reachable>
    </Card>
  );
}
