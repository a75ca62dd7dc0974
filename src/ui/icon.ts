import { h, type FunctionalComponent } from 'vue'

interface Drawing {
  name: string
  node: [shape: string, attributes: Record<string, string>][]
}

/**
 * Makes the icons of `@lucide/vue`, in the place of its own function (`vite.config.ts`), whose many settings the sign-in page
 * feels at its start. Here size, colour and width of line are a matter of style.
 */
export default function createIcon({ name, node }: Drawing): FunctionalComponent {
  const look = { class: `icon lucide-${name}`, viewBox: '0 0 24 24', 'aria-hidden': true }
  const shapes = () => node.map(([shape, attributes]) => h(shape, attributes))
  return () => h('svg', look, shapes())
}
