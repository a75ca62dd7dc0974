import { expect, it } from 'vitest'

const files = import.meta.glob<string>(['./*.ts', '!./*.test.ts'], { query: '?raw', import: 'default', eager: true })
/** The path and the fields of each operation, as `api/` declares them. */
const operations = Object.values(files).flatMap(source =>
  [...source.matchAll(/ = (?:read|put|post)\(\s*(?:'([^']+)'|(\w+)),\s*'([^']*)'/g)].map(
    ([, path, constant, line]) => ({
      path: path ?? constant!,
      fields: line!.split(' ').map(word => /^[^=:?!]*/.exec(word)![0]),
    }),
  ),
)
const isOperator = (field: string) => /(^|_)(agent|add)_id$/.test(field)
/** Names a record, a machine, a user or a phone. */
const isId = (field: string) => /(^|_)(id|code|uid|out|nid|sn|mobile)$/.test(field)

it('names the operator in each request that names no record, or the server would return and create none of his', () => {
  expect(operations.length).toBeGreaterThan(100)
  const others = operations.filter(({ fields }) => !fields.some(isOperator) && !fields.some(isId))
  expect(others.map(({ path }) => path).sort()).toEqual([
    '/new_admin/account/list',
    '/new_admin/account/role_list',
    '/new_admin/role/list',
    '/nomall/account/rela',
    '/nomall/agent/index',
    '/nomall/cardc/service_pay',
    '/nomall/goods/configNG',
    '/nomall/goods/configNIG',
    '/nomall/wx/agent_login',
  ])
})
