/*
 * Lists, saves and removes lane templates, and assigns machines to them. Plain lookups and changes
 * go through the general handlers, while saving and assigning have their own code here. Both
 * change the records in `world.templates` in place. A template's `machine_id` is the list of its
 * machines, which saving leaves alone.
 */
import { sameId } from '../../src/domain/records'
import { ids, ok, parts, refuse, type Answers, type Context } from '../answer'
import { change, one, remove, whole } from '../general'
import { templates, type Template } from '../records/templates'
import { knownFields } from '../table'

/**
 * Counted for each reply rather than stored, so it can't differ from the list.
 */
const withCount = (template: Template) => ({ ...template, count: template.machine_id.length })

/** `temp_type`: 1 normal, 2 for weighing cabinets. Each `channel_` field of the request lists a value for every lane. */
function saveTemplate({ fields, world }: Context, temp_type: number) {
  // Both are taken out because a save would otherwise overwrite the template's list of machines or
  // its id.
  const { machine_id: _, temp_id: __, ...changes } = knownFields(templates.blank, fields)
  const [show, styles, capacities] = [
    parts(fields.channel_id_show),
    parts(fields.channel_style),
    parts(fields.channel_capacity),
  ]
  // The lists are matched by position. With two lanes and one capacity, the second lane gets
  // capacity 0. A missing style becomes 1, and a missing shown id the lane's own id.
  const template = {
    ...changes,
    temp_type,
    temp_type_id: Number(fields.type),
    temp_channel_new: parts(fields.channel_id).map((channel_id, n) => ({
      channel_id,
      channel_id_show: show[n] ?? channel_id,
      channel_style: Number(styles[n] ?? 1),
      channel_capacity: Number(capacities[n] ?? 0),
    })),
  }
  const old = world.templates.find(row => sameId(row.temp_id, fields.temp_id))
  // An id of 0, or none, means a new template, which goes to the front of the list. Any other
  // unknown id is refused.
  if (old) Object.assign(old, template)
  else if (Number(fields.temp_id)) return refuse('This template doesn’t exist')
  else world.templates.unshift(templates.make({ ...template, temp_id: world.nextId++ }))
  return ok()
}

export const templateAnswers: Answers = {
  '/nomall/template/template_index': whole('templates', { view: withCount }),
  '/nomall/template/template_detail': one('templates', 'temp_id', withCount),
  '/nomall/template/template_add': context => saveTemplate(context, 1),
  '/nomall/template/template_weigh_add': context => saveTemplate(context, 2),
  '/nomall/template/template_status': context =>
    context.fields.status === '-1'
      ? remove('templates')(context)
      : change('templates', 'temp_id', ({ status }) => ({ temp_status: Number(status) }))(context),
  '/new_admin/channel_template/stop': change('templates', 'id', () => ({ temp_status: 1 })),
  '/nomall/template/template_machine'({ fields, world }) {
    const template = world.templates.find(row => sameId(row.temp_id, fields.temp_id))
    // Checked before the loop below, so a refused request takes no machine from its template.
    if (!template) return refuse('This template doesn’t exist')
    const chosen = ids(fields.machine_id)
    // A machine has only one template.
    for (const row of world.templates) row.machine_id = row.machine_id.filter(id => !chosen.includes(id))
    // Added after the loop, so a machine that was already here isn't listed twice. With A holding
    // 1 and 2, and B holding 3, choosing 2 and 3 for B leaves A with 1 and B with 2 and 3.
    template.machine_id.push(...chosen)
    return ok()
  },
}
