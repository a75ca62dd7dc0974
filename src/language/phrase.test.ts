import { beforeEach, describe, expect, it, vi } from 'vitest'
import {
  asIs,
  labelled,
  labelOf,
  listed,
  phrase,
  placeOf,
  question,
  setLocale,
  t,
  type Locale,
  type TextKey,
} from './index'

beforeEach(() => vi.stubGlobal('document', { documentElement: {} }))

const restart = () => question('machine.restartSystem')
const chosen = () => phrase('common.all', '-', 'pages.machine.selected', ' ', 3, '/', 'common.total', 8)
const cup = () => phrase('pages.goods.retailPrice', '（', 'pages.machine.bigCup', '）')
const promoted = () => phrase(asIs('Cola 2'), '(', 'pages.order.activity', ')')
const names = () => listed(['Cola', 'Ice Tea', '水'])

it.each<[Locale, ...string[]]>([
  ['zh', '是否要重启系统', '全部-选定 3/共8', '零售价（大杯）', 'Cola 2(促销活动)', 'Cola，Ice Tea，水'],
  [
    'en',
    'Restart the system?',
    'All - selected 3/total 8',
    'Retail price (large cup)',
    'Cola 2 (promotion)',
    'Cola, Ice Tea, 水',
  ],
  ['th', 'ต้องการรีสตาร์ทระบบหรือไม่', 'ทั้งหมด - เลือก 3/รวม 8', 'ราคาขาย (แก้วใหญ่)', 'Cola 2 (โปรโมชัน)', 'Cola, Ice Tea, 水'],
  [
    'fr_1',
    'Redémarrer le système\u00a0?',
    'Tout - sélection 3/total 8',
    'Prix de détail (grand gobelet)',
    'Cola 2 (promotion)',
    'Cola, Ice Tea, 水',
  ],
  [
    'ja',
    'システムを再起動しますか？',
    'すべて-選択中 3/計8',
    '販売価格（Lサイズ）',
    'Cola 2（販促イベント）',
    'Cola、Ice Tea、水',
  ],
])('joins the parts of a phrase in %s', async (language, ...texts) => {
  await setLocale(language)
  expect([restart(), chosen(), cup(), promoted(), names()]).toEqual(texts)
})

it.each([
  [['浙江省', '杭州市', '西湖区'], '浙江省杭州市西湖区'],
  [['浙江省杭州市西湖区', '188 号'], '浙江省杭州市西湖区188 号'],
  [['Zhejiang', 'Hangzhou', undefined, '188 Harbor Road'], 'Zhejiang Hangzhou 188 Harbor Road'],
  [[null, '西湖区'], '西湖区'],
  [['', undefined], ''],
])('joins the names %j of a place to "%s"', (names, place) => expect(placeOf(...names)).toBe(place))

it('puts no space before an ordinal sign', async () => {
  await setLocale('es')
  expect(phrase(2, 'pages.market.pieceHalfPrice')).toBe('2º artículo a mitad de precio')
})

it('writes "À" in lower case inside a phrase', async () => {
  await setLocale('fr_1')
  expect(phrase('pages.complaint.order', ' ', 'pages.market.over')).toBe('Commande à partir de')
})

describe('in English', () => {
  beforeEach(() => setLocale('en'))

  it.each([
    ['keeps server data unchanged', phrase, ['common.delete', asIs('Kiosk  A ,B')], 'Delete Kiosk  A ,B'],
    ['keeps the capitals of abbreviations', phrase, ['common.select', 'pages.market.memberID'], 'Choose member ID'],
    ['keeps the capitals of names', phrase, ['common.select', 'pages.personal.malaysia'], 'Choose Malaysia'],
    ['puts a space between a number and its unit', phrase, [3, 'common.pieceUnit'], '3 pcs'],
    ['puts no space before a percent sign', phrase, [15, 'common.percentUnit'], '15%'],
    ['leaves no gap for an empty part', phrase, ['common.total', asIs(''), 8], 'Total 8'],
    [
      'puts a space before parentheses, but none inside',
      phrase,
      ['pages.machine.selectedChannel', '(', 3, '/', 8, ')'],
      'Selected lanes (3/8)',
    ],
  ] as const)('%s', (_, put, pieces, text) => expect(put(...pieces)).toBe(text))
})

it.each<[Locale, ...string[]]>([
  ['zh', '状态：3', '共：', 'SN：3'],
  ['en', 'Status: 3', 'Total: ', 'SN: 3'],
  ['fr', 'Statut\u00a0: 3', 'Total\u00a0: ', 'SN\u00a0: 3'],
  ['ja', '状態：3', '計：', 'SN：3'],
])('ends a label with one colon in %s', async (language, ...texts) => {
  await setLocale(language)
  expect([labelled('common.status', 3), labelOf('common.total'), labelled(asIs('SN：'), 3)]).toEqual(texts)
})

it.each<[Locale, TextKey, string]>([
  ['fr', 'common.edit', 'Modifier'],
  ['ru', 'pages.goods.category', 'Категория'],
  ['ru', 'common.minuteUnit', ' мин'],
  ['fr', 'components.select.to', 'à'],
  ['zh', 'common.kilogramUnit', 'kg'],
])('begins texts with a capital, except units and prepositions: in %s, %s is "%s"', async (language, key, text) => {
  await setLocale(language)
  expect(t(key)).toBe(text)
})
