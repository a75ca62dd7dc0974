// Opens and closes a page of plain rows, to compare with opening and filtering in the app.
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
