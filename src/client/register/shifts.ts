import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import type { TerminalRef } from '@/client/session/storedSession';
import { timeOf } from '@/rules/businessTime';
import type { Pesos } from '@/rules/money';
import { personName } from '@/rules/personName';
import type { PosSession, PosSessionSummary } from '@/rules/records/PosSession';
import { nameOf, num, pageOf, record, str, text, type Page } from '@/rules/wire';

/** A shift as lists show it. */
export interface SessionRow {
  id: string;
  no: string | null;
  status: 'open' | 'closed';
  terminal: string | null;
  cashier: string | null;
  openedAt: string | null;
  closedAt: string | null;
  transactions: number;
  totalSales: Pesos;
  openingCash: Pesos;
  /** Null until the drawer is counted. */
  expectedCash: Pesos | null;
  closingCash: Pesos | null;
  variance: Pesos | null;
  notes: string | null;
}

const MINUTE = 60_000;
const SHIFT = { promised: ['id'] };

export async function fetchMyActiveSession(cashierId: string): Promise<PosSession | null> {
  return firstSession({ status: 'open', cashier_id: cashierId, per_page: 1 });
}

export async function fetchOpenSession(): Promise<PosSession | null> {
  return firstSession({ status: 'open', per_page: 1 });
}

async function firstSession(params: object): Promise<PosSession | null> {
  const { data } = await api.get<{ data?: PosSession[] }>(EP.POS.SESSIONS, { params });
  return data.data?.[0] ?? null;
}

export async function fetchSessions({ status, page }: { status: string; page: number }): Promise<Page<SessionRow>> {
  const params = { per_page: 20, ...(status && { status }), page };
  const { data } = await api.get<unknown>(EP.POS.SESSIONS, { params });
  return pageOf(data, mapSessionRow);
}

export async function fetchTerminals(): Promise<TerminalRef[]> {
  const { data } = await api.get<{ data?: (TerminalRef & { is_active?: boolean })[] }>(EP.POS.TERMINALS, {
    params: { per_page: 100 },
  });
  return (data.data ?? []).filter((terminal) => terminal.is_active !== false).map(terminalRef);
}

export function terminalRef({ id, name, code }: { id: string; name: string; code?: string | null }): TerminalRef {
  return { id: text(id), name, code: code ?? null };
}

export async function openSession(terminalId: string, openingCash: number): Promise<PosSession> {
  const body = { terminal_id: terminalId, opening_cash: openingCash };
  const { data } = await api.post<{ data: PosSession }>(EP.POS.SESSION_OPEN, body, SHIFT);
  return data.data;
}

export async function fetchSessionSummary(id: string): Promise<PosSessionSummary> {
  return (await api.get<PosSessionSummary>(EP.POS.SESSION_SUMMARY(id), { promised: ['expected_cash'] })).data;
}

export interface ClosingCount {
  sessionId: string;
  closingCash: Pesos;
  notes?: string;
  /** An administrator's PIN, for somebody whose role can't close shifts. */
  adminPin?: string;
}

export async function closeSession({ sessionId, closingCash, notes, adminPin }: ClosingCount) {
  const body = { closing_cash: closingCash, ...(notes && { notes }), ...(adminPin && { admin_pin: adminPin }) };
  const { data } = await api.patch<{ data: PosSession; summary: PosSessionSummary }>(
    EP.POS.SESSION_CLOSE(sessionId),
    body,
    SHIFT,
  );
  return data;
}

export function mapSessionRow(reply: unknown): SessionRow {
  const session = record<PosSession>(reply);
  return {
    id: text(session.id),
    no: str(session.session_no),
    status: session.status === 'closed' ? 'closed' : 'open',
    terminal: nameOf(session.terminal),
    cashier: personName(session.cashier),
    openedAt: str(session.opened_at),
    closedAt: str(session.closed_at),
    transactions: num(session.transactions_count),
    totalSales: num(session.total_sales),
    openingCash: num(session.opening_cash),
    expectedCash: counted(session.expected_cash),
    closingCash: counted(session.closing_cash),
    variance: counted(session.cash_variance),
    notes: str(session.notes),
  };
}

/** How long a shift has lasted, or lasted: "2h 5m". */
export function sessionDuration({ openedAt, closedAt }: SessionRow, now = Date.now()): string | null {
  if (openedAt === null) return null;
  const end = closedAt === null ? now : timeOf(closedAt);
  const minutes = Math.max(0, Math.floor((end - timeOf(openedAt)) / MINUTE));
  if (Number.isNaN(minutes)) return null;
  const hours = Math.floor(minutes / 60);
  return hours > 0 ? `${hours}h ${minutes % 60}m` : `${minutes}m`;
}

function counted(amount: unknown): number | null {
  return amount === undefined || amount === null || amount === '' ? null : num(amount);
}
