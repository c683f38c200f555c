import Mail from 'lucide-react-native/icons/mail';
import NotebookPen from 'lucide-react-native/icons/notebook-pen';
import { useState } from 'react';
import { View } from 'react-native';

import { MonthCalendar } from '@/kit/calendar/MonthCalendar';
import { selectDayInRange, shiftMonth, type DayRange } from '@/kit/calendar/months';
import { Card } from '@/kit/Card';
import { DateField } from '@/kit/fields/DateField';
import { Hint } from '@/kit/fields/Hint';
import { Input } from '@/kit/fields/Input';
import { Label } from '@/kit/fields/Label';
import { Money } from '@/kit/fields/Money';
import { QuantityField } from '@/kit/fields/QuantityField';
import { SecretField } from '@/kit/fields/SecretField';
import { Select } from '@/kit/fields/Select';
import { StepCard } from '@/kit/fields/StepCard';
import { Stepper } from '@/kit/fields/Stepper';
import { TextField } from '@/kit/fields/TextField';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/palette';
import { peso } from '@/rules/fmt';
import { readNumber } from '@/rules/readNumber';

import { Exhibit, Shelf } from './Shelf';

export function FieldsGallery() {
  const { textMuted, danger } = useThemeColors();
  const [text, setText] = useState('');
  const [email, setEmail] = useState('');
  const [pin, setPin] = useState('');
  const [quantity, setQuantity] = useState(2);
  const [price, setPrice] = useState('1,500');
  const [expiry, setExpiry] = useState('2024-03-05');
  const [delivered, setDelivered] = useState('');
  const amount = readNumber(price, null);
  return (
    <Shelf>
      <Exhibit title="Input">
        <Input accessibilityLabel="Plain" value={text} onChangeText={setText} placeholder="Placeholder" />
        <Input accessibilityLabel="Bad" bad value="Not a good value" />
        <Input accessibilityLabel="Digits" mono value="4801234567897" />
        <Input accessibilityLabel="Large" large value="Large" />
        <Input accessibilityLabel="Bold" value="Bold" style={{ fontWeight: '700' }} />
        <Input accessibilityLabel="Notes" multiline style={{ height: 80 }} value={'Several lines\nof notes'} />
      </Exhibit>
      <Exhibit title="Label and Hint">
        <Label text="Supplier" req />
        <Label text="Reference" opt />
        <Hint>What the delivery note says, if it says anything.</Hint>
      </Exhibit>
      <Exhibit title="Money">
        <Money accessibilityLabel="Price" value={price} onChangeText={setPrice} bad={amount === 'unreadable'} />
        <Text size={12} color="color-text-muted">
          {typeof amount === 'number' ? peso(amount) : (amount ?? 'No price')}
        </Text>
        <Money accessibilityLabel="Bold" bold value="1250.5" onChangeText={setPrice} borderColor={danger} />
        <View style={{ flexDirection: 'row', gap: 8 }}>
          <View style={{ flex: 1 }}>
            <Money accessibilityLabel="Small" small value="" onChangeText={setPrice} />
          </View>
          <View style={{ flex: 1 }}>
            <Money accessibilityLabel="Read-only" editable={false} value="300" onChangeText={setPrice} />
          </View>
        </View>
      </Exhibit>
      <Exhibit row title="Select">
        <Select compact label="Unit" value="Box" onPress={() => {}} />
        <Select compact label="Tax" value="VAT" bad onPress={() => {}} />
        <Select compact label="Pack" value="" placeholder="Pick…" onPress={() => {}} />
      </Exhibit>
      <Exhibit title="SecretField">
        <SecretField accessibilityLabel="New PIN" placeholder="4–6 digits" />
        <SecretField accessibilityLabel="New password" method="password" placeholder="At least 6 characters" />
        <SecretField alone accessibilityLabel="Manager PIN" value={pin} onChangeText={setPin} />
      </Exhibit>
      <Exhibit row title="Stepper and QuantityField">
        <Stepper value={quantity} onChange={setQuantity} bad={quantity > 20} />
        <Stepper value={4} min={0} max={4} of="rice" onChange={() => {}} />
        <QuantityField value={quantity} onChange={setQuantity} style={{ width: 90 }} />
        <Text size={12} color="color-text-muted">
          Stored: {quantity}
        </Text>
      </Exhibit>
      <StepCard n={1} title="Delivery" sub="What came, and from whom">
        <Select
          label="Supplier"
          value="A supplier whose name is far too long for the field of a phone"
          onPress={() => {}}
        />
        <DateField label="Delivery date" value={delivered} onChange={setDelivered} clearable />
      </StepCard>
      <StepCard title="Without a number">
        <DateField label="Expiry date" value={expiry} onChange={setExpiry} />
        <Text size={12} color="color-text-muted">
          Stored: {expiry}
        </Text>
      </StepCard>
      <Exhibit title="TextField">
        <TextField label="Name" hero value="Aling Nena's Store" />
        <TextField
          label="Email"
          icon={<Mail size={16} color={textMuted} />}
          value={email}
          onChangeText={setEmail}
          placeholder="name@example.com"
          trailingHint={<Hint>optional</Hint>}
        />
        <TextField
          label="Remarks"
          icon={<NotebookPen size={16} color={textMuted} />}
          iconTop
          multiline
          numberOfLines={3}
          value={'Leave at the gate.\nCall first.'}
        />
      </Exhibit>
      <Exhibit title="MonthCalendar with a range">
        <RangeCalendar />
      </Exhibit>
    </Shelf>
  );
}

function RangeCalendar() {
  const [month, setMonth] = useState({ year: 2024, month1: 3 });
  const [range, setRange] = useState<DayRange>({ from: '2024-03-05', to: '2024-03-09' });
  const turn = (months: number) => setMonth(({ year, month1 }) => shiftMonth(year, month1, months));
  return (
    <Card style={{ padding: 12, maxWidth: 400 }}>
      <MonthCalendar
        {...month}
        draft={range}
        maxDay="2024-03-25"
        onSelectDay={(day) => setRange(selectDayInRange(range, day))}
        onPrevMonth={() => turn(-1)}
        onNextMonth={() => turn(1)}
      />
    </Card>
  );
}
