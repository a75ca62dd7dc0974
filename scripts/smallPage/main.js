// A page of plain rows, against which `bench.mjs` measures the app's speed.
import { createApp, h, ref } from 'vue'

const rows = Array.from({ length: 400 }, (_, row) => row)
const isOpen = ref(false)

createApp({
  render: () => [
    h('button', { onClick: () => (isOpen.value = !isOpen.value) }, 'Open'),
    isOpen.value &&
      h(
        'main',
        rows.map(row => h('p', [h('b', `Row ${row}`), h('span', ` with the number ${row}`)])),
      ),
  ],
}).mount('#app')
