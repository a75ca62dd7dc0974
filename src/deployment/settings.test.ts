/*
 * Checks the rules that settings and an agreement have to meet before a build, with the example
 * deployment as the reference. Both fault functions return lists of sentences. Most settings tests
 * compare just the first word of each sentence, which is the setting's name, while the agreement
 * tests look for a fragment. The rows of the first table change one or two settings of the valid
 * base `own`, so a fault can only come from that change. The last table covers the server that an
 * app asks for regional bills.
 */
import { expect, it } from 'vitest'
import agreement from '../../deployments/agreement.json'
import example from '../../deployments/example.json'
import { agreementFaults, settingFaults, regionalServer, type Agreement, type Deployment } from './settings'

/**
 * The cast is needed because TypeScript widens JSON values: the mode becomes a number and the list
 * a string[], which fit neither the union nor the tuple.
 */
const known = example as Deployment
/**
 * Replaces all settings that may not keep the example's value. An empty text counts as a
 * deployment's own value too, so the example must not leave mainAppID, mapTiles or an entry of
 * unionAppID empty, or the first row below fails.
 */
const own: Deployment = {
  ...known,
  baseUrl: 'https://platform.example',
  sessionPassPhrase: 'qwertyuiopasdfgh',
  agentOpenid: 'abc123',
  templateAccessCode: '19283746',
  defaultReplenishPassword: '918273',
  unionAppID: ['wx1', 'wx2', ''],
  mainAppID: '',
  mapTiles: '',
}

// Unknown names, missing settings and wrong types end the check early, so 19283746 as a number
// gives one fault although its digits fit. Port 99999 matches the pattern of an origin, but
// URL.canParse rejects it. A null list passes the type check, since typeof null is 'object' as for
// a list, and then fails the pattern as an empty text.
it.each<[string, Partial<Deployment>, string[]]>([
  ['none if all are valid', {}, []],
  ['an unknown mode', { developmentMode: 6 as 5 }, ['developmentMode']],
  ['a pass phrase of the wrong length', { sessionPassPhrase: 'short' }, ['sessionPassPhrase']],
  [
    'codes of the wrong form',
    { templateAccessCode: '1234567', defaultReplenishPassword: 'abcdef' },
    ['templateAccessCode', 'defaultReplenishPassword'],
  ],
  ['a server without encryption', { baseUrl: 'http://platform.example' }, ['baseUrl']],
  ['a server address with a path', { baseUrl: 'https://platform.example/api' }, ['baseUrl']],
  ['none if the pictures are in a folder', { imgUrl: 'https://pictures.example/app' }, []],
  ['pictures without encryption', { imgUrl: 'http://pictures.example' }, ['imgUrl']],
  ['a folder for pictures with a trailing "/"', { imgUrl: 'https://pictures.example/app/' }, ['imgUrl']],
  ['a number instead of a text', { templateAccessCode: 19283746 as never }, ['templateAccessCode']],
  ['an unknown name', { baseURL: 'https://platform.example' } as object, ['baseURL']],
  ['a server with an invalid port', { baseUrl: 'https://platform.example:99999' }, ['baseUrl']],
  ['a missing list', { unionAppID: null as never }, ['unionAppID']],
  ["one of the example's mini-programs", { unionAppID: ['wx1', 'example-car', 'wx3'] }, ['unionAppID']],
  ['none if the map tiles have placeholders', { mapTiles: 'https://map.example/{z}/{x}/{y}.png' }, []],
  ["none if the map tiles are on the app's host", { mapTiles: '/map/{z}/{x}/{y}.png' }, []],
  ['map tiles without placeholders', { mapTiles: 'https://map.example/tile.png' }, ['mapTiles']],
  ['a missing file name for the agreement', { paymentAgreement: '' }, ['paymentAgreement']],
])('reports each invalid setting: %s', (_, settings, faults) =>
  expect(settingFaults({ ...own, ...settings }, known).map(fault => fault.split(' ')[0])).toEqual(faults),
)

it("reports a missing setting, instead of taking the example's", () => {
  // Destructuring removes the key itself. With imgUrl set to undefined, the name would still be in
  // the object, and the fault would be about its type.
  const { imgUrl: _, ...others } = own
  expect(settingFaults(others, known)).toEqual(['imgUrl is missing.'])
})

// Object(null) is an empty object, so each name in the example gives one fault. Counting the
// example's keys keeps this right when a setting is added.
it('reports all settings as missing if the file has none', () =>
  expect(settingFaults(null as never, known)).toHaveLength(Object.keys(known).length))

// An empty address is the origin that serves the app.
it.each(['https://platform.example', ''])("rejects the example's keys and map for a platform at '%s'", baseUrl =>
  expect(settingFaults({ ...known, baseUrl }, known).map(fault => fault.split(' ')[0])).toEqual([
    'sessionPassPhrase',
    'agentOpenid',
    'templateAccessCode',
    'defaultReplenishPassword',
    'unionAppID',
    'mainAppID',
    'mapTiles',
  ]),
)

// The last column is a fragment of the expected sentence, or undefined for no fault. Sections
// count from 1. The clause '2.1' has a number but no text, which makes its whole section faulty.
it.each<[string, unknown, string | undefined]>([
  ["none if its wording differs from the example's", { ...agreement, title: 'Terms' }, undefined],
  ["its wording is still the example's", agreement, "still names the example's"],
  ['its preamble lacks a paragraph', { ...agreement, tips_1: '' }, 'lacks tips_1:'],
  ['it has no sections', { ...agreement, list: [] }, 'lacks a section in its list:'],
  [
    'it has an empty clause',
    { ...agreement, list: [agreement.list[0], { title: '2. Scope', txt_list: [{ txt_title: '2.1' }] }] },
    'in section 2:',
  ],
  ['it has an empty section', { ...agreement, list: [null] }, 'in section 1:'],
  ['its file is empty', null, 'lacks title, tips_1, tips_2, tips_3, a section'],
])('reports the error of an agreement: %s', (_, wording, fault) => {
  // There is at most one sentence, as all missing parts are joined in it. An empty list leaves
  // `said` undefined.
  const [said] = agreementFaults(wording as Agreement, agreement)
  if (fault) expect(said).toContain(fault)
  else expect(said).toBeUndefined()
})

// The test server is skipped if the app's host is that of taiwanUrl, or if its address is empty.
// The default in the destructuring replaces only undefined, so the '' of the third row stays
// empty.
it.each([
  { from: 'the app comes from the regional server', host: 'bills.example', asks: 'https://bills.example' },
  { from: 'the app comes from another server', host: 'platform.example', asks: 'https://test.example' },
  { from: 'there is no test server', host: 'platform.example', test: '', asks: 'https://bills.example' },
])('loads regional bills from $asks if $from', ({ host, test = 'https://test.example', asks }) =>
  expect(regionalServer({ ...own, taiwanUrl: 'https://bills.example', taiwanTestUrl: test }, host)).toBe(asks),
)
