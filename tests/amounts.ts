/** The numbers except 0 in a JSON text, by path, such as `' temp 1 08 time'`. Paths name lanes by `channel_name`, not by index. */
export function amountsIn(text: string): Record<string, string> {
  const found: Record<string, string> = {}
  function look(value: unknown, place: string) {
    if (typeof value === 'object' && value) {
      for (const [name, field] of Object.entries(value)) {
        const lane = (field as { channel_name?: string } | null)?.channel_name
        if (name !== 'channel_name') look(field, `${place} ${lane ?? name}`)
      }
      return
    }
    const numbers = String(value).split(',').map(Number)
    if (numbers.some(Boolean)) found[place] = numbers.join()
  }
  look(text ? JSON.parse(text) : {}, '')
  return found
}

/** Changes the lanes in a drink's JSON text from "06" to 6. */
export const lanesAsNumbers = (text: string): string => text.replace(/"(\d\d)"/g, (_, lane) => String(Number(lane)))
