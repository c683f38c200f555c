// Names the components and hooks that the React Compiler skips: they do all of their work again whenever something changes.
import { readdirSync, readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { availableParallelism } from 'node:os';
import { join } from 'node:path';
import { isMainThread, parentPort, Worker, workerData } from 'node:worker_threads';

import { root } from './run.mjs';

const COMPILED = '';

if (isMainThread) {
  const files = readdirSync(join(root, 'src'), { recursive: true })
    .filter((file) => /\.tsx?$/.test(file) && !/\.test\./.test(file))
    .map((file) => join('src', file));
  const count = availableParallelism();
  const shares = Array.from({ length: count }, (_, own) => files.filter((_file, index) => index % count === own));
  const verdicts = (await Promise.all(shares.map(compileApart))).flat();
  const skipped = verdicts.filter((verdict) => verdict !== COMPILED);
  for (const line of skipped.sort((a, b) => a.localeCompare(b))) console.log(line);
  console.log(`${verdicts.length - skipped.length} components and hooks compiled, ${skipped.length} skipped`);
  process.exitCode = verdicts.length > 0 && skipped.length === 0 ? 0 : 1;
} else {
  parentPort.postMessage(workerData.flatMap(compile));
}

function compileApart(files) {
  const worker = new Worker(new URL(import.meta.url), { workerData: files });
  return new Promise((resolve, reject) => {
    worker.once('message', resolve);
    worker.once('error', reject);
  });
}

/** A verdict on each component and hook of a file: why it is skipped, or `COMPILED`. */
function compile(file) {
  const code = readFileSync(join(root, file), 'utf8');
  // Components and hooks always call a hook or return elements. The compiler ignores everything else.
  if (!/\buse[A-Z(]|<\/|\/>/.test(code)) return [];
  const verdicts = [];
  const logEvent = (_file, { kind, fnLoc, detail, reason, data }) => {
    if (kind === 'CompileSuccess') {
      verdicts.push(COMPILED);
      return;
    }
    const { line } = detail?.primaryLocation()?.start ?? fnLoc.start;
    const name = /\b(use)?[A-Z]\w*/.exec(code.split('\n')[fnLoc.start.line - 1])?.[0];
    verdicts.push(`${file}:${line} ${name}: ${detail?.reason ?? reason ?? data}`);
  };
  // The same versions that the build uses.
  const expo = createRequire(join(root, 'node_modules/expo/package.json'));
  const preset = createRequire(expo.resolve('babel-preset-expo'));
  preset('@babel/core').transformSync(code, {
    filename: file,
    configFile: false,
    babelrc: false,
    code: false,
    parserOpts: { plugins: ['typescript', ...(file.endsWith('x') ? ['jsx'] : [])] },
    plugins: [[preset.resolve('babel-plugin-react-compiler'), { target: '19', noEmit: true, logger: { logEvent } }]],
  });
  return verdicts;
}
