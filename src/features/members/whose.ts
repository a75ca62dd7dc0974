import { labelled } from '@/language'
import { useAsker, usePageQuery } from '@/navigation/pageStack'

/** Whose log a page shows: by the name that the member's page hands over or, after a reload, by his id. */
export function useWhose(): string {
  const { given } = useAsker<{ name: string }, never>()
  return given?.name || labelled('userDetail.user_id_txt', usePageQuery().text('user_id'))
}
