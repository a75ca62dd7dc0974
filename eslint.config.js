import { dirname, relative, resolve } from 'node:path'
import js from '@eslint/js'
import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'

/** The layers of `src/`, from top to bottom. A file imports only from its own layer and those below. */
const layers = [
  'app',
  'features',
  'shared',
  'api',
  'session',
  'ui',
  'navigation',
  'language',
  'platform',
  'deployment',
  'domain',
]

const src = resolve(import.meta.dirname, 'src')
const place = file => relative(src, file).split('/')

const direction = {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const [layer, feature] = place(context.filename)
    const check = ({ source }) => {
      const to = source?.value
      if (typeof to !== 'string' || !/^[@.]\.?\//.test(to)) return
      const target = place(to.startsWith('@/') ? resolve(src, to.slice(2)) : resolve(dirname(context.filename), to))
      if (target[0] === '..' || !layers.includes(layer)) return
      if (layers.indexOf(target[0]) < layers.indexOf(layer))
        context.report({ node: source, message: `${layer}/ can't import from ${target[0]}/, which is a higher layer.` })
      else if (layer === 'features' && target[0] === 'features' && target[1] !== feature)
        context.report({
          node: source,
          message: `Features can't import one another. Move what ${feature}/ needs to shared/.`,
        })
    }
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
    }
  },
}

const spreadFields = {
  selector: 'ObjectExpression > SpreadElement > ObjectExpression',
  message: "Write the fields without ...{ }: TypeScript doesn't report unknown ones in it.",
}

const lookBehind = {
  selector: 'Literal[regex.pattern=/\\(\\?<[=!]/]',
  message: "Safari before 16.4 can't parse a script with a lookbehind.",
}

/** Concatenated texts are right only in Chinese: other languages need spaces and other punctuation. */
const message = 'Join texts with phrase(), labelled() or labelOf().'
const refuse = selectors => ['error', ...selectors.map(selector => ({ selector, message })), spreadFields, lookBehind]
const call = "CallExpression[callee.name='t']"
const text = `:matches(${call}, ConditionalExpression:has(> ${call}), LogicalExpression:has(> ${call}))`
const joined = [`TemplateLiteral > ${text}`, `BinaryExpression[operator='+'] > ${text}`]
const shown = `VExpressionContainer:has(> ${text})`
const beside = ['VText[value=/[^\\s·]/]', 'VExpressionContainer', 'VText[value=/^\\s+$/] + VExpressionContainer']
/** A translated text in a template, directly before or after another text. */
const joinedInTemplates = [
  ...beside.map(other => `VElement > ${shown} + ${other}`),
  `VElement > :matches(${beside[0]}, VExpressionContainer) + ${shown}`,
  `VElement > VExpressionContainer + VText[value=/^\\s+$/] + ${shown}`,
]

/** Globals for plain JavaScript. */
const known = names => ({ globals: Object.fromEntries(names.split(' ').map(name => [name, 'readonly'])) })
const ofNode = Object.getOwnPropertyNames(globalThis).join(' ')
const ofPages =
  'addEventListener cancelAnimationFrame document history localStorage MutationObserver requestAnimationFrame window'
const ofWorker =
  '__FILES__ AbortSignal addEventListener btoa caches clients crypto fetch location registration Response URL'

export default ts.config(
  { ignores: ['dist/', '.data/'] },
  js.configs.recommended,
  ts.configs.strict,
  vue.configs['flat/recommended'],
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: ts.parser } },
  },
  {
    rules: {
      'no-undef': 'off', // TypeScript checks that
      eqeqeq: 'error',
      'no-restricted-syntax': ['error', spreadFields],
      'no-console': 'error',
      'vue/no-v-html': 'error',
      '@typescript-eslint/no-unused-vars': [
        'error',
        { ignoreRestSiblings: true, argsIgnorePattern: '^_', varsIgnorePattern: '^_' },
      ],
      '@typescript-eslint/no-non-null-assertion': 'off', // TypeScript checks index access, so `rows[0]!` is needed
      '@typescript-eslint/no-invalid-void-type': 'off', // operations whose reply isn't read return `void`
      // Prettier breaks the lines.
      'vue/max-attributes-per-line': 'off',
      'vue/singleline-html-element-content-newline': 'off',
      'vue/html-self-closing': 'off',
      'vue/html-indent': 'off',
      'vue/html-closing-bracket-newline': 'off',
      'vue/multiline-html-element-content-newline': 'off',
      // Components keep the names of properties and events that the platform's other apps use.
      'vue/prop-name-casing': 'off',
      'vue/require-default-prop': 'off',
      'vue/multi-word-component-names': 'off',
    },
  },
  {
    files: ['src/**/*.{js,ts,vue}'],
    plugins: { layers: { rules: { direction } } },
    rules: {
      'layers/direction': 'error',
      'no-restricted-syntax': refuse(joined),
      'vue/no-restricted-syntax': refuse([...joined, ...joinedInTemplates]),
    },
  },
  {
    // Pages below the top one stay mounted, so equal class names would clash.
    files: ['src/{features,shared}/**/*.vue'],
    rules: { 'vue/enforce-style-attribute': ['error', { allow: ['scoped'] }] },
  },
  {
    files: ['**/*.{js,mjs}'],
    rules: { 'no-console': 'off', 'no-undef': 'error' },
  },
  {
    files: ['*.js', 'scripts/**'],
    languageOptions: known(`${ofNode} ${ofPages}`), // some scripts run code in a browser's page
  },
  {
    files: ['src/app/serviceWorker.js'],
    languageOptions: known(ofWorker),
  },
)
