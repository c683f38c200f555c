import { existsSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';

import { days, exportAndroid, hasEngine, runOnPhones } from './phone.mjs';
import { findChromium, findFirefox, must, root, run } from './run.mjs';

const results = join(root, 'test-results');
const total = { passed: 0, failed: 0 };
const leftOut = [];

rmSync(results, { recursive: true, force: true });

// Business days may not depend on the device's zone: the same tests on two sides of the date line.
for (const zone of ['Asia/Manila', 'America/Los_Angeles']) {
  const file = join(results, `vitest-${zone.replace('/', '-')}.json`);
  const status = run('vitest', ['run', '--reporter=dot', '--reporter=json', `--outputFile.json=${file}`], { TZ: zone });
  count(file, status, (report) => ({ passed: report.numPassedTests, failed: report.numFailedTests }));
}

// Always exported: some mistakes only show in this bundle.
exportAndroid();
if (hasEngine) {
  const { passed, failed } = await runOnPhones(days);
  total.passed += passed;
  total.failed += failed;
} else {
  leftOut.push('The days on the phone (e2e/android/days/): build its engine with `npm run engine`.');
}

const projects = [
  ...projectsIn('Chromium', findChromium(), ['phone', 'tablet']),
  ...projectsIn('Firefox', findFirefox(), ['firefox']),
];
if (projects.length > 0) {
  must('node', ['scripts/export-journeys.mjs']);
  const file = join(results, 'journeys.json');
  const status = run('playwright', ['test', '--reporter=list,json', ...projects.map((name) => `--project=${name}`)], {
    PLAYWRIGHT_JSON_OUTPUT_FILE: file,
  });
  count(file, status, ({ stats }) => ({ passed: stats.expected + stats.flaky, failed: stats.unexpected }));
}

// At the end, where it can't be overlooked.
for (const what of leftOut) console.log(`\n!!! NOT TESTED !!! ${what}`);
console.log(`${total.passed} passed, ${total.failed} failed`);
process.exit(total.failed === 0 ? 0 : 1);

/** The projects that can run in a browser: none if it wasn't found. */
function projectsIn(browser, found, names) {
  if (found) return names;
  leftOut.push(`The journeys in ${browser} (e2e/): install it, or name one in ${browser.toUpperCase()}.`);
  if (process.env.CI) total.failed += 1;
  return [];
}

/** A run that stopped without a failed test counts as one failure. */
function count(file, status, read) {
  const { passed, failed } = existsSync(file) ? read(JSON.parse(readFileSync(file, 'utf8'))) : { passed: 0, failed: 0 };
  total.passed += passed;
  total.failed += status === 0 ? failed : Math.max(failed, 1);
}
