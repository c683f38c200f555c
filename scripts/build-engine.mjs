// `node scripts/build-engine.mjs [SOURCES]` builds the engine in which the app lives through its days on the phone.
// SOURCES is a folder or an archive of Hermes. Without it, they are cloned at the version that React Native names.
import { spawnSync } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, rmSync, statSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import { join, resolve } from 'node:path';

import { BUILT_ENGINE, must, root } from './run.mjs';

const REPOSITORY = 'https://github.com/facebook/hermes.git';

const build = join(root, BUILT_ENGINE);
const given = process.argv[2] && resolve(process.argv[2]);
if (given && !existsSync(given)) stop(`There is no ${given}.`);
const isArchive = given && statSync(given).isFile();

/** Debian's packages, each with a command that fails without it. */
const NEEDS = {
  cmake: 'cmake --version',
  'ninja-build': 'ninja --version || make --version',
  'g++': 'c++ --version',
  python3: 'python3 --version',
  'libicu-dev': 'echo "#include <unicode/ucol.h>" | c++ -E -x c++ -',
  'libssl-dev': 'echo "#include <openssl/sha.h>" | c++ -E -x c++ -',
  ...(!given && { git: 'git --version' }),
  ...(isArchive && { 'xz-utils': 'xz --version' }),
};
const missing = Object.keys(NEEDS).filter((name) => !works(NEEDS[name]));
if (missing.length > 0) stop(`To build the engine, first run: apt install ${missing.join(' ')}`);

mkdirSync(build, { recursive: true });
const options = ['-DCMAKE_BUILD_TYPE=Release', `-DHERMES_SOURCE=${findSources()}`];
if (works('ninja --version')) options.push('-G', 'Ninja');
must('cmake', ['-S', join(root, 'e2e/android/engine'), '-B', build, ...options]);
const atOnce = process.env.CMAKE_BUILD_PARALLEL_LEVEL ?? `${availableParallelism()}`;
must('cmake', ['--build', build, '--target', 'phone', '--parallel', atOnce]);
console.log(`\nThe engine is ready: ${join(build, 'phone')}`);

function findSources() {
  if (isArchive) {
    const unpacked = join(build, 'sources');
    rmSync(unpacked, { recursive: true, force: true });
    mkdirSync(unpacked, { recursive: true });
    must('tar', ['-xf', given, '-C', unpacked, '--strip-components=1']);
    return unpacked;
  }
  if (given) return given;
  // React Native names two versions. This is the one that runs the app.
  const tag = readFileSync(join(root, 'node_modules/react-native/sdks/.hermesv1version'), 'utf8').trim();
  const clone = join(build, tag);
  if (!existsSync(clone)) must('git', ['clone', '--depth', '1', '--branch', tag, REPOSITORY, clone]);
  return clone;
}

function works(command) {
  return spawnSync('sh', ['-c', command], { stdio: 'ignore' }).status === 0;
}

function stop(message) {
  console.error(message);
  process.exit(1);
}
