import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';
import type { StoreApi } from 'zustand';

import { useWrite } from '@/client/cache/useWrite';
import { apiErrorCode, apiErrorMessage } from '@/client/http/errors';
import { quoteCart } from '@/client/register/sales';
import { usePaymentMethods } from '@/client/register/usePos';
import { Button } from '@/kit/controls/Button';
import { ErrorState } from '@/kit/ErrorState';
import { LoadingState } from '@/kit/LoadingState';
import { expectSecondTap } from '@/kit/sheets/SecondTapGuard';
import { moveFocusInto } from '@/platform/focus';
import { notify } from '@/platform/notices';
import { StrayScans } from '@/platform/StrayScans';
import { counted } from '@/rules/fmt';
import type { PosQuote } from '@/rules/records/PosQuote';
import type { PosSession } from '@/rules/records/PosSession';
import type { PosTransaction } from '@/rules/records/PosTransaction';
import { cartActions, useCartStore } from '@/screens/pos/cart/useCartStore';

import { CheckoutShell } from './CheckoutShell';
import { addTender, currentMethod, expectedMoney, readAmount, startPayment, walkInMethods } from './payment';
import { PaymentFields } from './PaymentFields';
import { PaymentFooter } from './PaymentFooter';
import { PaymentSummary } from './PaymentSummary';
import { SaleDone } from './SaleDone';
import { quoteRequest, saleRequest } from './saleRequest';
import { useCreatePosTransaction } from './useCreatePosTransaction';

interface PaymentModalProps {
  visible: boolean;
  session: PosSession;
  /** The price list that the register sells from. */
  snapshotId: string | null;
  onClose: () => void;
  /** The cashier leaves a completed sale. The cart is empty by then. */
  onNext: () => void;
  /** The first product of the next sale. */
  onScan: (code: string) => void;
  onPrint?: (sale: PosTransaction) => Promise<void>;
}

/** Takes the money for a cart without an account. Each opening prices the cart anew. */
export function PaymentModal({ visible, ...checkout }: PaymentModalProps) {
  return visible && <Checkout {...checkout} />;
}

function Checkout({ session, snapshotId, onClose, onNext, onScan, onPrint }: Omit<PaymentModalProps, 'visible'>) {
  const [cart] = useState(cartNow);
  const { lines, discount } = cart;
  const [quote, setQuote] = useState<PosQuote | null>(null);
  const [payment, setPayment] = useState(() => startPayment(0));
  const { data: allMethods, error: methodsError, refetch: readMethods } = usePaymentMethods();
  const methods = walkInMethods(allMethods ?? []);
  const method = currentMethod(methods, payment);
  const pricing = useWrite(quoteCart, [], null);
  const { recorded, over, slow, send, isSending } = useCreatePosTransaction(expectSecondTap, explain);

  // The button that had the focus is gone.
  const said = useRef<View>(null);
  useEffect(() => {
    if (over) moveFocusInto(said.current);
  }, [over]);

  const priceCart = () =>
    pricing.mutate(quoteRequest(lines, discount), {
      onSuccess: (priced) => {
        setQuote(priced);
        setPayment(startPayment(priced.total_amount));
      },
      onError: (error) => {
        notify('error', 'Could not price the sale', apiErrorMessage(error));
        onClose();
      },
    });
  const priceAtOpening = useEffectEvent(priceCart);
  useEffect(() => priceAtOpening(), []);

  const tender = { methodId: method?.id ?? '', amount: readAmount(payment) ?? 0, reference: payment.reference };
  const add = () => {
    // The same button completes the sale next.
    expectSecondTap();
    setPayment(addTender(payment, tender));
  };
  const complete = () => {
    if (!quote) return;
    const tenders = [...payment.tenders, tender];
    const { walkInName } = useCartStore.getState();
    const request = saleRequest({ sessionId: session.id, snapshotId, quote, lines, discount, walkInName, tenders });
    void send({ ...cart, request, walkInName });
  };
  function explain(error: Error) {
    if (apiErrorCode(error) !== 'PRICE_DRIFT') {
      notify('error', 'Sale failed', apiErrorMessage(error));
      return;
    }
    notify('info', 'Prices changed', 'The cart was re-priced — please confirm the new total.');
    setQuote(null);
    priceCart();
  }
  const leave = () => {
    if (recorded.getState()) onNext();
    else if (!isSending()) onClose();
  };

  return (
    <CheckoutShell
      title="Payment"
      subtitle={counted(lines.length, 'item')}
      onClose={leave}
      summary={quote && <PaymentSummary quote={quote} lines={lines} discount={discount} />}
      footer={
        quote && <PaymentFooter payment={payment} method={method} sending={slow} onAdd={add} onComplete={complete} />
      }
      recorded={recorded}
      over={over}
      done={{
        body: (
          <SaleDone
            said={said}
            recorded={recorded}
            expected={expectedMoney(payment.due, [...payment.tenders, tender], methods)}
          />
        ),
        footer: <DoneActions recorded={recorded} over={over} onPrint={onPrint} onNext={onNext} onScan={onScan} />,
      }}
    >
      {quote && allMethods && (
        <PaymentFields payment={payment} methods={methods} method={method} onChange={setPayment} />
      )}
      {!allMethods && methodsError && (
        <ErrorState message={apiErrorMessage(methodsError)} onRetry={() => void readMethods()} />
      )}
      {!quote && <LoadingState label="Pricing the sale…" />}
    </CheckoutShell>
  );
}

/** For as long as the sheet is open: an answer that comes late may empty the cart under it. */
function cartNow() {
  const key = cartActions.ensureSaleKey();
  const { lines, discount } = useCartStore.getState();
  return { lines, discount, key };
}

/** Whoever tapped "Complete sale" once too often still sees what the customer gets back. */
const CHANGE_MS = 1000;

interface DoneActionsProps extends Pick<PaymentModalProps, 'onNext' | 'onScan' | 'onPrint'> {
  recorded: StoreApi<PosTransaction | null>;
  over: boolean;
}

function DoneActions({ recorded, over, onPrint, onNext, onScan }: DoneActionsProps) {
  const [seen, setSeen] = useState(false);
  useEffect(() => {
    if (!over) return undefined;
    const hasChange = (recorded.getState()?.change_given ?? 0) > 0;
    const calm = setTimeout(() => setSeen(true), hasChange ? CHANGE_MS : 0);
    return () => clearTimeout(calm);
  }, [over, recorded]);
  const startWith = (code: string) => {
    if (!seen) {
      notify('info', 'The change comes first', 'Scan it again for the next sale.');
      return;
    }
    onNext();
    onScan(code);
  };
  const printSale = async () => {
    const sale = recorded.getState();
    if (sale) await onPrint?.(sale);
  };
  const print = useWrite(printSale, [], 'Receipt sent to printer', 'Print failed');
  return (
    <View pointerEvents={seen ? 'auto' : 'none'} style={{ flexDirection: 'row', gap: 10 }}>
      {over && <StrayScans onScan={startWith} />}
      {onPrint && (
        <Button
          variant="secondary"
          label="Print receipt"
          loading={print.isPending}
          onPress={() => print.mutate()}
          style={{ flex: 1 }}
        />
      )}
      <Button label="Next sale" onPress={onNext} style={{ flex: 1 }} />
    </View>
  );
}
