import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'
import { rooms } from './build/lint-rooms.js'

/** Names in an object that is spread at once are not checked against the type around it. */
const spreadObject = {
  selector: 'ObjectExpression > SpreadElement > ObjectExpression',
  message: 'Write the fields out, so that their names are checked.',
}
const ofThePage = 'Take it from usePage(): what a page starts ends with the page.'

export default ts.config(
  { ignores: ['dist', 'data', 'node_modules', '**/*.d.ts', 'playwright-report', 'test-results'] },
  ts.configs.recommended,
  vue.configs['flat/recommended'],
  prettier,
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: ts.parser } },
  },
  {
    plugins: { vemo: { rules: { rooms } } },
    rules: {
      'vemo/rooms': 'error',
      'no-restricted-syntax': ['error', spreadObject],
      'vue/no-restricted-syntax': ['error', spreadObject],
      'no-console': ['error', { allow: ['warn', 'error'] }],
      'vue/multi-word-component-names': 'off',
      'vue/require-default-prop': 'off',
      'vue/no-v-html': 'error',
      '@typescript-eslint/no-unused-vars': ['error', { ignoreRestSiblings: true }],
      '@typescript-eslint/no-unused-expressions': ['error', { allowShortCircuit: true, allowTernary: true }],
    },
  },
  {
    files: ['src/{pages,areas,components}/**'],
    ignores: ['src/components/page/**'],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          paths: Object.entries({
            '@/platform/pages/stack': [
              'navigateTo',
              'redirectTo',
              'navigateBack',
              'backTo',
              'backWith',
              'switchTab',
              'reLaunch',
            ],
            '@/shell/pages': ['explorerTo', 'openTipPage', 'openOverHome'],
            '@/shell/actionEvent': ['$actionEvent'],
          }).map(([name, importNames]) => ({ name, importNames, message: ofThePage })),
        },
      ],
    },
  },
  { files: ['server/**', 'scripts/**', 'bench/**', 'build/**'], rules: { 'no-console': 'off' } },
)
