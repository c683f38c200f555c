// One file with the licences of everything in a build. Metro asks for it with each bundle, whoever starts the build.
import { execFileSync } from 'node:child_process';
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { parseArgs } from 'node:util';

import { buildSync } from 'esbuild';

import { root } from './run.mjs';
import { workerBundle } from './workerBundle.mjs';

const LICENCE = /^(licen[cs]e|copying|copyright|notice|ofl)\w*(\.(md|txt))?$/i;
const RULE = `\n\n${'-'.repeat(80)}\n\n`;

export function writeLicences(platform, modules) {
  const apart = platform === 'android' ? nativeFolders() : workerFiles();
  // Metro generates some modules, under names that no file can have.
  const files = [...modules].filter((module) => !module.startsWith('\0'));
  const parts = [...new Set([...files, ...apart].map(homeOf))].sort().map(readPart);
  const names = new Map(platform === 'web' ? compiledIn() : []);
  for (const part of parts) {
    for (const text of textsFor(part, parts)) names.set(text, [...(names.get(text) ?? []), part.name]);
  }
  const folder = folderOfBuild();
  mkdirSync(folder, { recursive: true });
  const sections = [...names].map(([text, holders]) => `${holders.join('\n')}\n\n${text}`);
  writeFileSync(join(folder, 'licences.txt'), sections.join(RULE));
}

/** Libraries in the browser's wasm files, whose packages don't bring their licences along. */
function compiledIn() {
  const folder = join(root, 'scripts/licences');
  return readdirSync(folder).map((file) => [readFileSync(join(folder, file), 'utf8').trim(), [basename(file, '.txt')]]);
}

/** The package of a file, or the folder if it is one of the app's own. */
function homeOf(file) {
  return /^.*node_modules\/(@[^/]+\/)?[^/]+/.exec(file)?.[0] ?? dirname(file);
}

function readPart(home) {
  const own = licencesIn(home);
  if (!home.includes('node_modules'))
    return { name: home.replace(root, ''), source: home, own, inner: [], summary: [] };
  const { name, version, license, author, repository } = JSON.parse(readFileSync(join(home, 'package.json'), 'utf8'));
  const source = /[\w.-]+\/[\w.-]+?(?=(\.git)?$)/.exec(repository?.url ?? repository)?.[0] ?? home;
  const summary = [`${license}, ${author?.name ?? author ?? source}`];
  return { name: `${name} ${version}`, source, own, inner: foldersIn(home).flatMap(licencesIn), summary };
}

/** Some packages leave the text to another package from the same source, and a few have none. */
function textsFor({ own, inner, source, summary }, parts) {
  const nearest = [own, parts.find((other) => other.source === source && other.own.length > 0)?.own];
  return [...(nearest.find((texts) => texts?.length > 0) ?? summary), ...inner];
}

function licencesIn(folder) {
  const files = readdirSync(folder).filter((name) => LICENCE.test(name));
  return files.map((name) => readFileSync(join(folder, name), 'utf8').trim());
}

/** Libraries within a package have a licence of their own. */
function foldersIn(folder) {
  const entries = readdirSync(folder, { withFileTypes: true });
  const inner = entries.filter((entry) => entry.isDirectory() && entry.name !== 'node_modules');
  const folders = inner.map(({ name }) => join(folder, name));
  return folders.concat(folders.flatMap(foldersIn));
}

/** The worker of the database is bundled separately. */
function workerFiles() {
  const { metafile } = buildSync({ ...workerBundle, write: false, metafile: true });
  return Object.keys(metafile.inputs).map((file) => join(root, file));
}

/** The Android package contains native code that no script may import. */
function nativeFolders() {
  return [
    ...linked('resolve').modules.flatMap(({ projects }) => projects.map(({ sourceDir }) => sourceDir)),
    ...Object.values(linked('react-native-config').dependencies).map((library) => library.root),
  ];
}

function linked(command) {
  const linker = join(root, 'node_modules/.bin/expo-modules-autolinking');
  const options = [linker, command, '--platform', 'android', '--json'];
  return JSON.parse(execFileSync(process.execPath, options, { cwd: root, encoding: 'utf8' }));
}

/** Where the bundle is written: the folder of a web server, or what Gradle adds to the Android package. */
function folderOfBuild() {
  const options = { 'bundle-output': { type: 'string' }, 'output-dir': { type: 'string' } };
  const { values } = parseArgs({ options, strict: false });
  const bundle = values['bundle-output'];
  return bundle ? dirname(bundle) : (values['output-dir'] ?? 'dist');
}
