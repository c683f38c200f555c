// `node scripts/phone.mjs [NAME…]` starts the Android app on phones of its own and does the steps of e2e/android/NAME.ts.
import { spawn } from 'node:child_process';
import {
  closeSync,
  existsSync,
  mkdirSync,
  openSync,
  readdirSync,
  readFileSync,
  renameSync,
  writeFileSync,
  writeSync,
} from 'node:fs';
import { SourceMap } from 'node:module';
import { availableParallelism } from 'node:os';
import { basename, dirname, join, resolve } from 'node:path';
import { createInterface } from 'node:readline';
import { fileURLToPath } from 'node:url';

import { build } from 'esbuild';

import { BUILT_ENGINE, exportApp, must, root } from './run.mjs';

const EXPORTED = 'dist-android';
const SIZES = { phone: { width: 412, height: 892 }, tablet: { width: 1280, height: 800 } };

/** Stack frames that every error has. */
const WAY_THERE = /^ +at .*(\(native\)|InternalBytecode|Libraries\/Renderer)/;
/** For an app that hangs, in milliseconds. */
const LIMIT = 10 * 60_000;
/** The prefix of the lines in which a phone asks the server. */
const ASKS = '(asks the server) ';
/** The prefix of the lines in which a phone writes into one of its files. */
const WRITES = '(writes to the disk) ';

const steps = join(root, 'e2e/android');
const engine = resolve(root, process.env.PHONE_ENGINE || BUILT_ENGINE, 'phone');
const compiler = join(root, 'node_modules/hermes-compiler/hermesc/linux64-bin/hermesc');

export const hasEngine = existsSync(engine);

/** The days that every test run goes through. */
export const days = readdirSync(join(steps, 'days')).map((file) => `days/${basename(file, '.ts')}`);

/** The script that a release compiles, with its source map. */
export function exportAndroid() {
  exportApp('android', EXPORTED, ['--no-bytecode', '--no-minify', '--source-maps']);
}

/** Each day runs on a phone and on a tablet, as many at the same time as the machine can handle at full speed. */
export async function runOnPhones(names) {
  const app = readApp();
  const runs = [];
  for (const name of names) {
    const script = await compile(name);
    for (const device of Object.keys(SIZES)) runs.push(() => runOn(device, basename(name), script, app));
  }
  const results = [];
  const playOn = async () => {
    for (let run = runs.shift(); run; run = runs.shift()) results.push(await run());
  };
  await Promise.all(Array.from({ length: availableParallelism() }, playOn));
  const passed = results.filter(Boolean).length;
  return { passed, failed: results.length - passed };
}

function readApp() {
  const { bundle } = JSON.parse(readFileSync(join(root, EXPORTED, 'metadata.json'), 'utf8')).fileMetadata.android;
  return {
    bundle: join(root, EXPORTED, bundle),
    flags: releaseFlags(),
    manifest: readFileSync(join(root, 'app.json'), 'utf8'),
  };
}

/** React Native's feature flags: the defaults, and what its stable version changes. */
function releaseFlags() {
  const flags = {};
  for (const file of ['Defaults', 'OverridesOSSStable']) {
    const header = `react-native/ReactCommon/react/featureflags/ReactNativeFeatureFlags${file}.h`;
    const text = readFileSync(join(root, 'node_modules', header), 'utf8');
    const values = text.matchAll(/(\w+)\(\) override\s*\{\s*return ([^;]+);/g);
    for (const [, name, value] of values) flags[name] = JSON.parse(value);
  }
  return flags;
}

/** Bundles the steps and what stands for the phone. */
async function compile(name) {
  const { outputFiles } = await build({
    absWorkingDir: root,
    stdin: {
      contents: `import steps from './${name}'; import { run } from './host/run'; run(steps);`,
      resolveDir: steps,
    },
    outfile: 'steps.js',
    write: false,
    bundle: true,
    format: 'iife',
    target: 'es2022',
    sourcemap: 'external',
    logLevel: 'warning',
  });
  const file = join(root, 'node_modules/.cache/phone', basename(name));
  mkdirSync(dirname(file), { recursive: true });
  for (const { path, contents } of outputFiles) writeFileSync(path.replace(/^.*steps/, file), contents);
  // Without this switch, all iterations of a loop share one variable.
  const options = ['-w', '-O', '-Xes6-block-scoping', `-source-map=${file}.js.map`];
  must(compiler, [...options, '-emit-binary', '-out', `${file}.hbc`, `${file}.js`]);
  return `${file}.hbc`;
}

/** Resolves to whether all went well. */
function runOn(device, name, script, app) {
  const setup = JSON.stringify({ ...app, size: SIZES[device] });
  const began = Date.now();
  const place = placesIn(`${app.bundle}.map`);
  const tell = (line) => console.log(`[${device}] ${name}: ${line}`);
  // Philippine time, written in a form that needs no time zone database.
  const env = { ...process.env, TZ: 'PHT-8' };
  const run = spawn(engine, [script, setup], { stdio: ['ignore', 'pipe', 'pipe'], env, timeout: LIMIT });
  for (const output of [run.stdout, run.stderr]) {
    createInterface(output).on('line', (line) => {
      if (line.startsWith(ASKS)) {
        void askServer(JSON.parse(line.slice(ASKS.length)));
        return;
      }
      if (line.startsWith(WRITES)) {
        writeDisk(JSON.parse(line.slice(WRITES.length)));
        return;
      }
      const text = line.replace(/\bapp:(\d+):(\d+)/g, place);
      if (!WAY_THERE.test(text)) tell(text);
    });
  }
  return new Promise((done) => {
    run.on('close', (code) => {
      tell(`${code === 0 ? 'passed' : 'failed'} (${Math.round((Date.now() - began) / 1000)} s)`);
      done(code === 0);
    });
  });
}

/** The phone waits for the file that says so. */
function writeDisk({ path, at, bytes, done }) {
  const file = openSync(path, 'r+');
  writeSync(file, Buffer.from(bytes, 'base64'), 0, undefined, at);
  closeSync(file);
  writeFileSync(done, '');
}

/** Sends a request to a real server for a phone, which has no network and waits for a file with the reply. */
async function askServer({ method, url, headers, data, file }) {
  const isForm = data.formData !== undefined;
  const reply = await fetch(url, {
    method,
    headers: headers.filter(([name]) => !isForm || name.toLowerCase() !== 'content-type'),
    body: isForm ? formOf(data.formData) : data.string,
  }).then(
    async (response) => [response.status, await response.text()],
    () => [0, ''],
  );
  // The phone may be gone by now.
  if (!existsSync(dirname(file))) return;
  writeFileSync(`${file}.part`, JSON.stringify(reply));
  renameSync(`${file}.part`, file);
}

/** The contents of the phone's files don't matter to a server. */
function formOf(parts) {
  const form = new FormData();
  for (const { fieldName, string, name, type } of parts) {
    if (string === undefined) form.append(fieldName, new Blob(['file'], { type }), name);
    else form.append(fieldName, string);
  }
  return form;
}

/** Translates positions in the bundle into positions in the source. */
function placesIn(file) {
  let map;
  return (place, line, column) => {
    map ??= new SourceMap(JSON.parse(readFileSync(file, 'utf8')));
    const { originalSource, originalLine } = map.findEntry(line - 1, column - 1);
    return originalSource ? `${originalSource.replace(root, '').replace(/^\//, '')}:${originalLine + 1}` : place;
  };
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  if (!hasEngine) {
    console.error(
      'The engine of the phone is missing. Build it with `npm run engine`, or name its folder in PHONE_ENGINE.',
    );
    process.exit(1);
  }
  exportAndroid();
  const { failed } = await runOnPhones(process.argv.length > 2 ? process.argv.slice(2) : days);
  process.exit(failed === 0 ? 0 : 1);
}
