import type { Answer } from '@/api/operation'
import { usePagedList, type PagedListOptions } from './usePagedList'

interface WholeListOptions<T> extends Pick<PagedListOptions<T, undefined>, 'idOf' | 'matches' | 'inTab'> {
  load: () => Promise<Answer<readonly T[]>>
}

/** A list that the server returns in one reply. Tabs and search filter its rows. Bind it like a `usePagedList`. */
export const useWholeList = <T>({ load, idOf, matches = () => true, inTab = () => true }: WholeListOptions<T>) =>
  usePagedList<T, undefined>({
    load,
    endsOn: Infinity, // there is only one page
    ask: () => undefined,
    idOf,
    matches,
    inTab,
  })
