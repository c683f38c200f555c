interface Figure {
  /** What is measured, as its user meets it. */
  work: () => Promise<unknown>;
  /** The least that it could cost: only the SQL statements, or an empty frame. */
  floor: () => Promise<unknown>;
  /** How often each of the two runs. */
  runs?: number;
}

/** Prints the median time of the work beside that of its floor. They alternate, so a busy machine slows both. */
export async function measure(name: string, { work, floor, runs = 25 }: Figure): Promise<void> {
  const times: { work: number[]; floor: number[] } = { work: [], floor: [] };
  await floor();
  await work();
  for (let run = 0; run < runs; run += 1) {
    times.floor.push(await timed(floor));
    times.work.push(await timed(work));
  }
  printRow(name, median(times.work), median(times.floor));
}

async function timed(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

export function median(times: number[]): number {
  return [...times].sort((a, b) => a - b)[Math.floor(times.length / 2)] ?? 0;
}

export function printRow(name: string, work: number, floor: number, unit: 'ms' | 'pages' = 'ms') {
  const digits = unit === 'ms' ? 2 : 0;
  const cells = [
    `${work.toFixed(digits)} ${unit}`,
    `${floor.toFixed(digits)} ${unit}`,
    `${(work / floor).toFixed(2)} x`,
  ];
  console.log(name.padEnd(48) + cells.map((cell) => cell.padStart(12)).join(''));
}
