// The smallest Vue page, to compare with the sign-in page.
import { createApp, h } from 'vue'

createApp({ render: () => h('input') }).mount('#app')
