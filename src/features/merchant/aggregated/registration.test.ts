/*
 * Fills in a complete application, then empties one field at a time and checks that the
 * missing-field search of the two steps names that field. The fields that go unnoticed must equal
 * the list for the merchant type.
 */
import { expect, it } from 'vitest'
import {
  blankApplication,
  missingInRegistration,
  missingInSettlement,
  recordOf,
  type Application,
} from './registration'

/** Some regions have no city. */
const noCity = 'area_code_name'
it.each([
  ['an enterprise', 1, [noCity]],
  [
    'a micro merchant',
    2,
    ['license_code', 'mer_start_valid_date', 'mer_valid_date', noCity, 'agent_adapay_license', 'roomPicture'],
  ],
])('%s needs all fields of both steps, except those that don’t apply', (_, entry_mer_type, optional) => {
  const texts = Object.entries(recordOf(blankApplication)).flatMap(([name, value]) => (value === '' ? name : []))
  const names = [...texts, 'storePicture', 'roomPicture', 'kind', 'region']
  const filled = { ...blankApplication, ...Object.fromEntries(names.map(name => [name, 'x'])), entry_mer_type }
  const firstMissing = (form: Application) => (missingInRegistration(form) ?? missingInSettlement(form))?.at
  expect(firstMissing(filled)).toBeUndefined()
  const without = (name: string) => ({ ...filled, [name]: name === 'kind' ? -1 : '' })
  // The filter keeps the order of `names`, so the expected lists must follow it: record fields
  // first, `roomPicture` after them.
  expect(names.filter(name => firstMissing(without(name)) !== name)).toEqual(optional)
})
