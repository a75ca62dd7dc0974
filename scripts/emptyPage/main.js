// The smallest Vue page. `bench.mjs` compares how long this page and the sign-in page take to start.
import { createApp, h } from 'vue'

createApp({ render: () => h('input') }).mount('#app')
