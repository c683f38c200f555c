import { changesIn } from '@/client/http/putChanges';
import { changedSupplier, type ReceiptDetail, type ReceiptHeader } from '@/client/inventory/goodsReceipts';
import { phDayKey } from '@/rules/businessTime';
import { isObject, type JsonObject } from '@/rules/jsonObject';
import { newId } from '@/rules/newId';
import { text } from '@/rules/wire';

import { editedLine, named, typedCost, type EntryLine } from './EntryLine';

/** A delivery while it is entered. */
export interface ReceiptEntry {
  /** Of the saved draft; the empty text before there is one. */
  id: string;
  /** The key of the request that creates its draft, so that there is only one, however often it is sent. */
  key: string;
  /** As chosen: the warehouse stays empty while the first one will do. */
  d: ReceiptHeader;
  lines: readonly EntryLine[];
}

export function blankEntry(): ReceiptEntry {
  const receivedDate = phDayKey(Date.now());
  return {
    id: '',
    key: newId(),
    d: { warehouseId: '', supplierId: null, supplierName: '', referenceNo: '', receivedDate, notes: '' },
    lines: [],
  };
}

/** Nothing in it is worth keeping. */
export function isBlank({ d, lines }: ReceiptEntry): boolean {
  return lines.length === 0 && d.supplierId === null && d.notes.trim() === '' && d.referenceNo.trim() === '';
}

export function entryOf(receipt: ReceiptDetail): ReceiptEntry {
  const { id, warehouseId, supplierId, supplier, referenceNo, receivedDate, notes, lines } = receipt;
  return {
    id,
    key: '',
    d: {
      warehouseId,
      supplierId,
      supplierName: supplier ?? '',
      referenceNo: referenceNo ?? '',
      receivedDate,
      notes: notes ?? '',
    },
    lines: named(lines.map(editedLine)),
  };
}

/** Lays what was typed after `before` over the draft as it is stored now. */
export function typedOnto(stored: ReceiptEntry, typed: ReceiptEntry, before: ReceiptEntry): ReceiptEntry {
  const { d, lines } = changesIn(typed, [before], stored);
  return { ...stored, d: { ...stored.d, ...d, ...changedSupplier(typed.d, before.d) }, lines: lines ?? stored.lines };
}

/** What the device has kept; null for an entry that this version of the app can't show. */
export function readEntry(data: unknown): ReceiptEntry | null {
  if (!isObject(data) || !Array.isArray(data.lines)) return null;
  const lines: unknown[] = data.lines;
  if (!isHeader(data.d) || !lines.every(isLine)) return null;
  return { id: text(data.id), key: text(data.key) || newId(), d: data.d, lines: lines.map(withReadCost) };
}

function isHeader(header: unknown): header is ReceiptHeader {
  return (
    isObject(header) &&
    areTexts(header, ['warehouseId', 'supplierName', 'referenceNo', 'receivedDate', 'notes']) &&
    isNullOr('string', header.supplierId)
  );
}

/** An unreadable cost was stored as null. */
function withReadCost(line: EntryLine): EntryLine {
  return { ...line, ...typedCost(line.costTxt) };
}

function isLine(line: unknown): line is EntryLine {
  return (
    isObject(line) &&
    areTexts(line, ['uid', 'productId', 'name', 'lot', 'expiry', 'costTxt']) &&
    [line.sku, line.barcode, line.baseUnit, line.packUnit].every((value) => isNullOr('string', value)) &&
    [line.packSize, line.prevCost].every((value) => isNullOr('number', value)) &&
    typeof line.qty === 'number' &&
    typeof line.trackBatches === 'boolean' &&
    (line.uom === 'base' || line.uom === 'pack') &&
    (line.price === null || holds('string', line.price)) &&
    isObject(line.cur) &&
    isNullOr('number', line.cur.base) &&
    holds('number', line.cur.tiers)
  );
}

function areTexts(record: JsonObject, fields: readonly string[]): boolean {
  return fields.every((field) => typeof record[field] === 'string');
}

function isNullOr(type: 'string' | 'number', value: unknown): boolean {
  return value === null || typeof value === type;
}

function holds(type: 'string' | 'number', value: unknown): boolean {
  return isObject(value) && Object.values(value).every((entry) => typeof entry === type);
}
