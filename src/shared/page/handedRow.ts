import type { Answer } from '@/api/operation'
import { sameId } from '@/domain/records'
import { t } from '@/language'

/** Updates a row that the previous page has handed over. Keeps the fields that `list` lacks. */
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
