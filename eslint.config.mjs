import js from '@eslint/js'
import prettier from 'eslint-config-prettier'
import { importX } from 'eslint-plugin-import-x'
import reactHooks from 'eslint-plugin-react-hooks'
import tseslint from 'typescript-eslint'

const platformModules = ['react-native', 'react-native-*', 'expo', 'expo-*', '@expo/*']
const statefulModules = ['react', 'zustand', '@/platform/*/*', '!@/platform/*/*Types', '**/*Store']

/** The names of elements that draw text. */
const TEXT = '/(Text|Label|OneLine|^Note)$/'
const outsideText = `JSXElement[openingElement.name.name!=${TEXT}][openingElement.name.property.name!=${TEXT}]`
const words = ':matches(Literal, TemplateLiteral, CallExpression[callee.name=/^tp?$/])'

const looseText = [
  `${outsideText} > JSXText[value=/\\S/]`,
  `${outsideText} > JSXExpressionContainer > ${words}`,
]
/** A browser finds out by itself where a sentence begins to be read, unless it begins with a name. */
const looseWords = [
  "JSXElement[openingElement.name.name='Text'] > JSXExpressionContainer > CallExpression[callee.name=/^tp?$/]",
]
const looseColor = [
  'Literal[value=/^(#([0-9a-f]{3,4}|[0-9a-f]{6}|[0-9a-f]{8})$|(rgb|hsl)a?\\()/i]',
  'TemplateElement[value.raw=/#[0-9a-f]{6}|(rgb|hsl)a?\\(\\d/i]',
]
/** Beside a family of its own or a style of the theme. What names neither is an emoji, or lies over a style that does. */
const looseTextSize = [
  "ObjectExpression:has(> :matches(SpreadElement, Property[key.name='fontFamily'])) > Property[key.name='fontSize'] > Literal",
]
const looseEnv = ["MemberExpression[object.name='process'][property.name='env']"]

const forbid = (selectors, message) => selectors.map((selector) => ({ selector, message }))

/** Folders of src/, each using only those before it. */
const layers = [
  'platform',
  'i18n',
  'core',
  'ui',
  'calls',
  'messaging',
  'avatars',
  'media',
  'web-pages',
  'accounts',
  'push',
  'alerts',
  'call-ui',
  'auth',
  'reports',
  'bots',
  'chat',
  'groups',
  'people',
  'home',
  'servers',
  'settings',
  'start',
  'dev',
  'routes',
]
const zones = layers.slice(0, -1).map((folder, place) => ({
  target: `./src/${folder}`,
  from: layers.slice(place + 1).map((above) => `./src/${above}`),
  message: 'Folders use those before them only; the order stands in eslint.config.mjs.',
}))

/** Packages first, then `@/`, then what lies near, each by name. */
const importOrder = {
  groups: ['builtin', 'external', 'internal', 'parent', 'sibling'],
  pathGroups: [{ pattern: '@/**', group: 'internal' }],
  pathGroupsExcludedImportTypes: ['builtin'],
  alphabetize: { order: 'asc', caseInsensitive: true },
  'newlines-between': 'never',
}

export default tseslint.config(
  { ignores: ['dist/**', '.expo/**', 'node_modules/**', 'android/**', 'babel.config.js'] },
  js.configs.recommended,
  ...tseslint.configs.recommended,
  {
    plugins: { 'react-hooks': reactHooks, 'import-x': importX },
    settings: {
      'import-x/parsers': { '@typescript-eslint/parser': ['.ts', '.tsx'] },
      'import-x/resolver': { typescript: true, node: true },
    },
    rules: {
      'react-hooks/rules-of-hooks': 'error',
      'react-hooks/exhaustive-deps': 'error',
      '@typescript-eslint/no-explicit-any': 'error',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      '@typescript-eslint/consistent-type-imports': 'error',
      '@typescript-eslint/no-require-imports': 'off',
      'no-undef': 'off',
      'import-x/order': ['error', importOrder],
    },
  },
  {
    // A phone has none of them; the browser would forgive it.
    files: ['src/**/*.{ts,tsx}'],
    ignores: ['**/*.web.{ts,tsx}', '**/*.test.{ts,tsx}', 'src/web-pages/page/*'],
    rules: {
      'no-restricted-globals': ['error', 'window', 'document', 'localStorage', 'navigator'],
      'no-restricted-properties': [
        'error',
        { property: 'toSorted', message: 'Sort a copy.' },
        { property: 'matchAll', message: 'It forgets the names of groups there: use allMatches.' },
      ],
    },
  },
  {
    files: ['src/**/*.{ts,tsx}'],
    ignores: ['**/{*.test,test[A-Z]*}.{ts,tsx}', 'src/routes/dev/*', '**/{theme,*Colors,*Art}.ts'],
    rules: {
      'import-x/no-cycle': ['error', { ignoreExternal: true }],
      'import-x/no-restricted-paths': ['error', { zones }],
      'no-restricted-syntax': [
        'error',
        ...forbid(looseText, 'A phone draws text in text elements only.'),
        ...forbid(looseWords, 'What the app itself says stands in AppText.'),
        ...forbid(looseColor, 'Colours stand in the theme, or in a file of their own.'),
        ...forbid(looseTextSize, 'Text takes one of the textStyles of the theme.'),
        ...forbid(looseEnv, 'Builds tell of their surroundings in buildInfo.'),
      ],
    },
  },
  {
    files: ['src/i18n/**/*.ts'],
    rules: { 'no-restricted-imports': ['error', { patterns: platformModules }] },
  },
  {
    files: ['src/**/*[rR]ules.ts', 'src/core/protocol.ts'],
    rules: { 'no-restricted-imports': ['error', { patterns: [...platformModules, ...statefulModules] }] },
  },
  prettier,
)
