import js from '@eslint/js'
import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import globals from 'globals'
import tseslint from 'typescript-eslint'

/** The rooms of the house, lowest first: a room imports only from the ones before it. */
const rooms = ['platform', 'api', 'stores', 'hooks', 'components', 'pages']

function mayNotImport(...names) {
  return {
    patterns: names.map((name) => ({
      group: [`@/${name}`, `@/${name}/**`],
      message: `Imports go one way: pages, components, hooks, stores, api, platform.`,
    })),
  }
}

const oneWayImports = rooms.map((room, index) => ({
  files: [`src/${room}/**/*.{ts,vue}`],
  ignores: ['**/*.test.ts'],
  rules: { 'no-restricted-imports': ['error', mayNotImport(...rooms.slice(index + 1))] },
}))

export default tseslint.config(
  { ignores: ['dist/', 'public/', '.cache/', 'node_modules/'] },
  js.configs.recommended,
  ...tseslint.configs.recommended,
  ...vue.configs['flat/recommended'],
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: tseslint.parser } },
  },
  {
    files: ['src/**/*.{ts,vue}'],
    languageOptions: { globals: globals.browser },
    rules: {
      'vue/multi-word-component-names': 'off',
      'vue/require-default-prop': 'off',
      // The one component that shows server HTML cleans it first.
      'vue/no-v-html': 'error',
    },
  },
  ...oneWayImports,
  {
    files: ['src/core/**/*.ts'],
    ignores: ['**/*.test.ts'],
    rules: { 'no-restricted-imports': ['error', mayNotImport('app', 'locales', ...rooms)] },
  },
  {
    files: ['src/**/*.{ts,vue}'],
    ignores: ['src/platform/**', '**/*.test.ts'],
    rules: {
      'no-restricted-globals': [
        'error',
        ...[
          'window',
          'document',
          'navigator',
          'localStorage',
          'sessionStorage',
          'location',
          'history',
          'fetch',
        ].map((name) => ({ name, message: 'Only src/platform speaks to the browser.' })),
      ],
    },
  },
  {
    files: ['server/**/*.ts', 'e2e/**/*.ts', 'scripts/**/*', '*.config.*'],
    languageOptions: { globals: globals.node },
  },
  prettier,
)
