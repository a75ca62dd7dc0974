import { h, type FunctionalComponent } from 'vue'

interface Drawing {
  name: string
  node: [shape: string, attributes: Record<string, string>][]
}

/**
 * Creates the icons of `@lucide/vue`. `vite.config.ts` puts this in place of the package's own function, whose many options slow
 * down the start.
 */
export default function createIcon({ name, node }: Drawing): FunctionalComponent {
  const look = { class: `icon lucide-${name}`, viewBox: '0 0 24 24', 'aria-hidden': true }
  const shapes = () => node.map(([shape, attributes]) => h(shape, attributes))
  return () => h('svg', look, shapes())
}
