/*
 * Tells a paged list how to load accounts, when to stop and what identifies a row, and picks the
 * name to show.
 */
import { getAccountList, type SubAccountRecord } from '@/api/administration'
import type { PagedListOptions } from '@/shared/page/usePagedList'

export const nameOf = ({ nickname, username }: SubAccountRecord): string => nickname || username

export const accountRows = {
  load: (page, keyword) => getAccountList({ page, keyword, state: '' }),
  endsOn: 'empty',
  idOf: account => account.id,
} satisfies PagedListOptions<SubAccountRecord, string>
