import { labelled } from '@/language'
import { useAsker, usePageQuery } from '@/navigation/pageStack'
import type { Id } from '@/api/records'

/** A member by his name or, where he gave none, by his id. */
export const nameOrId = (name: string | undefined, id: Id): string => name || labelled('userDetail.user_id_txt', id)

/** Whose log a page shows: by the name that the member's page hands over or, after a reload, by his id. */
export function useWhose(): string {
  const { given } = useAsker<{ name: string }, never>()
  return nameOrId(given?.name, usePageQuery().text('user_id') ?? '')
}
