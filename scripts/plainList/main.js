// A virtual list of ten thousand plain rows, to compare with the app's lists.
import { createApp, h, ref } from 'vue'

const rows = Array.from({ length: 10_000 }, (_, row) => row)
const rowHeight = 69
const drawn = 16
const first = ref(0)
const follow = ({ target }) => (first.value = Math.max(0, Math.floor(target.scrollTop / rowHeight) - 3))

const drawRow = row =>
  h('p', { key: row % drawn, style: `position: absolute; margin: 0; top: ${row * rowHeight}px` }, [
    h('b', `Row ${row}`),
    h('span', ` with the number ${row}`),
  ])

createApp({
  render: () =>
    h('main', { class: 'scroll-list', style: 'height: 640px; overflow: auto', onScrollPassive: follow }, [
      h(
        'div',
        { style: `position: relative; height: ${rows.length * rowHeight}px` },
        rows.slice(first.value, first.value + drawn).map(drawRow),
      ),
    ]),
}).mount('#app')
