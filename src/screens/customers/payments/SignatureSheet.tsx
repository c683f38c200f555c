import { View } from 'react-native';

import { FormSheet } from '@/kit/sheets/FormSheet';
import { SheetHeader } from '@/kit/sheets/SheetHeader';
import { Text } from '@/kit/Text';
import { fmt, peso } from '@/rules/fmt';
import { SignatureView } from '@/screens/customers/signature/SignatureView';

import type { PaymentSheetProps } from './AckSheet';

/** The signature of the person who paid. */
export function SignatureSheet({ visible, payment, name, onClose }: PaymentSheetProps) {
  const { signature, customer, cashTotal, createdAt } = payment;
  const signedAt = createdAt ? ` · ${fmt.dateTime(createdAt)}` : '';
  return (
    <FormSheet visible={visible} onClose={onClose}>
      <SheetHeader
        title="Customer signature"
        subtitle={[name, customer].filter(Boolean).join(' · ')}
        onClose={onClose}
      />
      <View style={{ gap: 10 }}>
        <SignatureView d={signature ?? ''} label={`Signature of ${customer ?? 'the customer'}`} />
        <Text size={12.5} color="color-text-muted">
          {`Signed on this device when the payment of ${peso(cashTotal)} was collected${signedAt}.`}
        </Text>
      </View>
    </FormSheet>
  );
}
