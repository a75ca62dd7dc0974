// The least that a Vue page can be: what the sign-in page is measured against.
import { createApp, h } from 'vue'

createApp({ render: () => h('input') }).mount('#app')
