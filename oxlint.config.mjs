import { defineConfig } from 'oxlint';

/** The floors of the house from the ground up: a floor may import from its own folder and from those below. */
const FLOORS = [
  'platform',
  'rules',
  'devicedb',
  ['client', 'localapi'],
  'kit',
  'printing',
  'shell',
  'screens',
  'startup',
  'app',
].map((floor) => [floor].flat());

const LOCAL_API_GUESTS = new Set(['localapi', 'startup', 'app']);

const OWN_PARTS = {
  name: 'react-native',
  importNames: ['Pressable', 'ScrollView'],
  message: 'src/platform has one that takes taps on a phone as browsers do.',
};

/** The rooms of a floor, from the ground up. */
const ROOMS = {
  platform: ['files', 'database', 'secrets', 'device', 'camera', 'screen', 'scannerKeys', 'input', 'printers', 'app'],
  localapi: [
    'core',
    'people',
    'settings',
    'customers',
    'stock',
    'catalogue',
    'demo',
    'expenses',
    'distribution',
    'purchasing',
    'orders',
    'register',
    'reports',
  ],
  shell: ['search', 'menu', 'back', 'alerts', 'header'],
};

const floorRules = FLOORS.flatMap((floor, level) =>
  floor.flatMap((folder) => {
    const above = FLOORS.slice(level + 1).flat();
    const beside = floor.filter((other) => other !== folder);
    const closed = new Set([...above, ...beside, 'testing', ...(LOCAL_API_GUESTS.has(folder) ? [] : ['localapi'])]);
    const rooms = (ROOMS[folder] ?? []).map((room) => `${folder}/${room}`);
    return [
      closing(folder, [...closed]),
      ...rooms.map((room, place) => closing(room, [...closed, ...rooms.slice(place + 1)])),
    ];
  }),
);

function closing(folder, closed) {
  return {
    files: [`src/${folder}/**`],
    excludeFiles: ['**/*.test.ts'],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          paths: folder.startsWith('platform') ? [] : [OWN_PARTS],
          patterns: [
            { group: ['..', '../**'], message: 'Write "@/folder/file", so that the floors can be held.' },
            {
              group: closed.flatMap((name) => [`@/${name}`, `@/${name}/**`]),
              message: `src/${folder} may not import from there: imports only go down, and the local backend is met through HTTP.`,
            },
          ],
        },
      ],
    },
  };
}

export default defineConfig({
  plugins: ['typescript', 'react', 'import', 'unicorn', 'promise', 'oxc'],
  options: { typeAware: true },
  categories: { correctness: 'error', suspicious: 'error', perf: 'error' },
  rules: {
    'react/rules-of-hooks': 'error',
    'react/exhaustive-deps': 'error',
    'import/no-cycle': 'error',
    'typescript/no-explicit-any': 'error',
    'typescript/switch-exhaustiveness-check': 'error',
    'react/react-in-jsx-scope': 'off',
    'react/style-prop-object': 'off',
    'react/no-array-index-key': 'off',
    'eslint/no-await-in-loop': 'off',
    'oxc/no-async-endpoint-handlers': 'off',
    'import/no-unassigned-import': 'off',
    'import/no-named-as-default-member': 'off',
    'unicorn/prefer-add-event-listener': 'off',
    'unicorn/require-post-message-target-origin': 'off',
    'unicorn/require-module-specifiers': 'off',
    // They ask for toSorted and toReversed, which Android's engine may not have. Sort a copy instead.
    'unicorn/no-array-sort': 'off',
    'unicorn/no-array-reverse': 'off',
    'typescript/no-unsafe-type-assertion': 'off',
    // It doesn't see that an amount in `Centavos` or `Pesos` is a number.
    'typescript/no-unsafe-unary-minus': 'off',
  },
  overrides: [
    {
      files: ['src/**'],
      excludeFiles: ['**/*.test.ts', 'src/testing/**'],
      rules: { 'no-restricted-properties': ['error', { property: 'toSorted', message: 'Android’s engine lacks it.' }] },
    },
    ...floorRules,
  ],
  ignorePatterns: ['node_modules', '/dist*', '/android', '.expo', '/public'],
});
