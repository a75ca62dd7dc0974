import type { Answer } from '@/api/operation'
import { usePagedList, type PagedListOptions } from './usePagedList'

interface WholeListOptions<T> extends Pick<PagedListOptions<T, undefined>, 'idOf' | 'matches' | 'inTab'> {
  load: () => Promise<Answer<readonly T[]>>
}

/** A list that comes whole: tabs and search choose among the loaded rows. Its parts are bound like those of `usePagedList`. */
export const useWholeList = <T>({ load, idOf, matches = () => true, inTab = () => true }: WholeListOptions<T>) =>
  usePagedList<T, undefined>({
    load,
    endsOn: Infinity, // every first page is the last
    ask: () => undefined,
    idOf,
    matches,
    inTab,
  })
