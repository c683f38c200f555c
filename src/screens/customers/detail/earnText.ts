import { fmt, peso } from '@/rules/fmt';

/** How spending earns points. The rate is per peso. */
export function earnText(rate: number): string {
  const [points, spent] = rate < 1 ? [1, 1 / rate] : [rate, 1];
  return `Earns ${fmt.qty(points)} pt per ${peso(spent).replace('.00', '')} spent`;
}
