import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { isObject } from '@/rules/jsonObject';
import { type Centavos, cents } from '@/rules/money';
import type { PaymentReceiptData } from '@/rules/records/PaymentReceiptData';
import { num, record, rows, str, type Untrusted } from '@/rules/wire';

/** What the acknowledgement of a payment prints. */
export type PaymentAck = ReturnType<typeof mapPaymentAck>;

export async function fetchPaymentAck(paymentIds: readonly string[]): Promise<PaymentAck> {
  const params = { ids: paymentIds.join(',') };
  return mapPaymentAck((await api.get<unknown>(EP.PAYMENTS.RECEIPT, { params })).data);
}

export function mapPaymentAck(reply: unknown) {
  const ack = record<PaymentReceiptData>(reply);
  const receipt = record(ack.receipt);
  const company = record(ack.company);
  const customer = record(ack.customer);
  const account = record(ack.account);
  const amount = centavos(receipt.amount);
  return {
    company: {
      name: str(company.name),
      address: str(company.address),
      tin: str(company.tin),
      phone: str(company.phone),
      email: str(company.email),
      tagline: str(company.tagline),
      website: str(company.website),
      fda_license_no: str(company.fda_license_no),
      business_permit_no: str(company.business_permit_no),
      logo_url: str(company.logo_url),
    },
    print: isObject(ack.print) ? mapPrint(ack.print) : DEFAULT_ACK_PRINT,
    receipt: {
      number: str(receipt.number),
      paidAt: str(receipt.paid_at),
      paidAtTime: str(receipt.paid_at_time),
      method: str(receipt.method),
      reference: str(receipt.reference),
      receivedBy: str(receipt.received_by),
      /** The total that was settled. */
      amount,
      amountInWords: str(receipt.amount_in_words),
      cashAmount: receipt.cash_amount === undefined ? amount : centavos(receipt.cash_amount),
      cashInWords: str(receipt.cash_in_words),
      creditNoteAmount: centavos(receipt.credit_note_amount),
      creditNotes: rows(receipt.credit_notes).map((note) => ({
        number: str(note.number),
        amount: centavos(note.amount),
      })),
      signature: str(receipt.signature),
    },
    customer: { name: str(customer.name), code: str(customer.code), address: str(customer.address) },
    allocations: rows(ack.allocations).map((taken) => ({
      invoiceNumber: str(taken.invoice_number),
      issuedAt: str(taken.issued_at),
      dueAt: str(taken.due_at),
      invoiceTotal: centavosOrNull(taken.invoice_total),
      paidBefore: centavosOrNull(taken.paid_before),
      amountApplied: centavos(taken.amount_applied),
      balanceAfter: centavosOrNull(taken.balance_after),
    })),
    account: { balanceBefore: centavos(account.balance_before), balanceAfter: centavos(account.balance_after) },
    openInvoices: rows(ack.open_invoices).map((open) => ({
      invoiceNumber: str(open.invoice_number),
      dueAt: str(open.due_at),
      balance: centavos(open.balance),
    })),
    generatedAt: str(ack.generated_at),
  };
}

const DEFAULT_ACK_PRINT: AckPrint = { showHeader: true, showContact: true, showNotice: true, footer: null };

interface AckPrint {
  showHeader: boolean;
  showContact: boolean;
  showNotice: boolean;
  footer: string | null;
}

function mapPrint(print: Untrusted<PaymentReceiptData['print']>): AckPrint {
  return {
    showHeader: print.show_header !== false,
    showContact: print.show_contact !== false,
    showNotice: print.show_notice !== false,
    footer: str(print.footer),
  };
}

function centavos(pesos: unknown): Centavos {
  return cents(num(pesos));
}

function centavosOrNull(pesos: unknown): Centavos | null {
  return pesos === null || pesos === undefined ? null : centavos(pesos);
}
