import type { Answer } from '@/api/operation'
import { sameId } from '@/domain/records'
import { t } from '@/language'

/** A row that another page handed over, as its list has it by now; what the list doesn't tell stays as it was. */
export function handedRow<Row extends object>(
  row: Row,
  id: keyof Row,
  list: Answer<readonly Partial<Row>[]>,
): Answer<Row> {
  if (!list.ok) return list
  const now = list.value.find(one => sameId(one[id], row[id]))
  return now
    ? { ...list, value: { ...row, ...now } }
    : { ok: false, isGone: true, msg: t('own.request.gone'), body: list.body }
}
