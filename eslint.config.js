import js from '@eslint/js'
import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import globals from 'globals'
import tseslint from 'typescript-eslint'
import { declaredTypes } from './scripts/declaredTypes.js'
import { roomOrder } from './scripts/roomOrder.js'

const browserGlobals = [
  'window',
  'document',
  'navigator',
  'localStorage',
  'sessionStorage',
  'location',
  'history',
  'fetch',
]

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
    rules: {
      // A parameter that is forgotten must not find something else of its name further out.
      '@typescript-eslint/no-shadow': ['error', { ignoreOnInitialization: true }],
    },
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
  {
    files: ['{src,server}/**/*.{ts,vue}'],
    ignores: ['**/*.test.ts'],
    plugins: { house: { rules: { 'room-order': roomOrder } } },
    rules: { 'house/room-order': 'error' },
  },
  {
    files: ['{src,server}/**/*.{ts,vue}'],
    ignores: ['**/*.test.ts'],
    languageOptions: {
      parserOptions: { projectService: true, extraFileExtensions: ['.vue'] },
    },
    // These rules look into other files, too. The cache holds only as long as the settings stay the same.
    settings: { declaredTypes: declaredTypes() },
    rules: {
      // A failure is an error with a class, and somebody deals with it.
      '@typescript-eslint/only-throw-error': 'error',
      '@typescript-eslint/no-floating-promises': 'error',
    },
  },
  {
    files: ['src/**/*.{ts,vue}'],
    // What runs before the app reads for itself what the app has kept.
    ignores: ['src/platform/**', 'src/ahead/**', '**/*.test.ts'],
    rules: {
      'no-restricted-globals': [
        'error',
        ...browserGlobals.map((name) => ({ name, message: 'Only src/platform speaks to the browser.' })),
      ],
    },
  },
  {
    files: ['src/**/*.{ts,vue}'],
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        ...[
          'Literal[regex.pattern=/\\(\\?<[=!]/]',
          'MemberExpression[property.name=/^(toSorted|toReversed|toSpliced|with)$/]',
        ].map((selector) => ({ selector, message: 'The oldest browsers lack this.' })),
      ],
    },
  },
  {
    files: ['server/**/*.ts', 'e2e/**/*.ts', 'scripts/**/*', '*.config.*'],
    languageOptions: { globals: globals.node },
  },
  prettier,
)
