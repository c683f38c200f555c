import type { Pesos } from '@/rules/money';
import type { DiscountTypeRecord } from '@/rules/records/DiscountTypeRecord';
import type { CatalogLot, PriceTier } from '@/rules/records/PosCatalogProduct';

/** One line of the sale that is being rung up. */
export interface CartLine {
  uid: string;
  productId: string;
  productName: string;
  variantId: string | null;
  variantName: string | null;
  /** The lot that the line sells from. */
  batchId: string | null;
  lotNumber: string | null;
  expiryDate: string | null;
  /** The lots that were offered with the line. */
  batches: CatalogLot[];
  allowOversell: boolean;
  /** In the selling unit. */
  qty: number;
  sellUom: 'base' | 'pack';
  packSize: number | null;
  baseUnit: string | null;
  packUnit: string | null;
  /** Of one selling unit. */
  unitPrice: Pesos;
  tiers: PriceTier[];
  priceLevelId: string | null;
  discountType: DiscountTypeRecord | null;
  discountIdNumber: string | null;
  discountAmt: Pesos;
  /** As much of the discount as a manager has seen, if it needs approval. */
  discountSeen?: Pesos;
  isVatInclusive: boolean;
  /** How much the line may sell at most, in base units; infinite if there is no limit. */
  maxBaseQty: number;
}

/** The discount on the whole sale. */
export interface CartDiscount {
  type: DiscountTypeRecord | null;
  idNumber: string | null;
  /** The manager who approved it with a PIN. */
  approvedBy: string | null;
  /** As much of it as that manager has seen. */
  seen?: Pesos;
}

/** The customer whose account is charged. */
export interface CartCustomer {
  id: string;
  name: string;
  preferredPriceLevelId: string | null;
  creditLimit: Pesos | null;
  balance: Pesos;
  availableCredit: Pesos | null;
  paymentTerms: string | null;
}
