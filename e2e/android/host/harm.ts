// What can happen to the shop on a phone that is old or was dropped. The app must be started anew afterwards.
import { documentPath, fileRemove, fileSize, print } from './engine';
import { secrets } from './expoModules';
import { trail } from './faults';
import { wait } from './phone';

const DATABASE = `${documentPath}/SQLite/quorvel-mirelund.db`;

/** Changes three bytes of the database. */
export async function damageDatabase(at: number): Promise<void> {
  trail.push('(bytes are damaged)');
  const done = `${documentPath}/damaged`;
  print(`(damages) ${JSON.stringify({ path: DATABASE, at, done })}`);
  while (fileSize(done) === null) await wait(5);
  fileRemove(done);
}

export async function loseKeys(): Promise<void> {
  trail.push('(the keys are lost)');
  secrets.clear();
}

export async function loseDatabase(): Promise<void> {
  trail.push('(the database is lost)');
  for (const suffix of ['', '-wal', '-shm']) if (fileSize(DATABASE + suffix) !== null) fileRemove(DATABASE + suffix);
}
