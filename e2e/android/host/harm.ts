import { documentPath, fileRemove, fileSize, print } from './engine';
import { secrets } from './expoModules';
import { trail } from './faults';
import { wait } from './phone';

const DATABASE = `${documentPath}/SQLite/quorvel-mirelund.db`;

/** What can happen to a shop on a phone that is old, full or has fallen into water. Start the app anew afterwards. */
export const harm = {
  /** Three bytes of the database change. */
  async bytes(at: number): Promise<void> {
    trail.push('(bytes are damaged)');
    const done = `${documentPath}/damaged`;
    print(`(damages) ${JSON.stringify({ path: DATABASE, at, done })}`);
    while (fileSize(done) === null) await wait(5);
    fileRemove(done);
  },
  async key(): Promise<void> {
    trail.push('(the keys are lost)');
    secrets.clear();
  },
  async file(): Promise<void> {
    trail.push('(the database is lost)');
    for (const suffix of ['', '-wal', '-shm']) if (fileSize(DATABASE + suffix) !== null) fileRemove(DATABASE + suffix);
  },
};
