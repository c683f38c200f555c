import { api } from '@/client/http/api';
import { branchParam } from '@/client/session/branchParam';

export type ReportQuery = Readonly<Record<string, string | number | undefined>>;

/** Asks for a report of the current branch. A filter that is empty isn't sent. */
export async function readReport(path: string, filters: ReportQuery = {}): Promise<unknown> {
  const given = Object.entries(filters).filter(([, value]) => value !== '' && value !== undefined);
  const { data } = await api.get<unknown>(`/reports/${path}`, {
    params: { ...branchParam(), ...Object.fromEntries(given) },
  });
  return data;
}
