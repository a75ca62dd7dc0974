import { computed } from 'vue'
import { setLocale, t } from '@/language'
import { langOptions } from '@/language/options'
import { agent } from '@/session/agent'
import { toast } from '@/ui/notice'

async function choose({ key, value }: (typeof langOptions)[number]) {
  try {
    await setLocale(key)
    agent.setLanguage(value)
  } catch {
    toast(t('own.request.notLoaded'))
  }
}

/** The index of the app's language in `langOptions`. Setting it loads the texts first, then switches. */
export const chosenLanguage = computed({
  get: () =>
    Math.max(
      0,
      langOptions.findIndex(({ value }) => value === agent.language),
    ),
  set: position => void choose(langOptions[position]!),
})
