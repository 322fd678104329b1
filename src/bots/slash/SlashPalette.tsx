import { useStore } from 'zustand'
import { CommandForm } from './CommandForm'
import { CommandList } from './CommandList'
import type { SlashController } from './slashController'

/** Over the composer: the commands that a "/" may mean, or the form of one. */
export function SlashPalette({ slash }: { slash: SlashController }) {
  const form = useStore(slash.store, (state) => state.form)
  return form ? <CommandForm key={form.id} slash={slash} form={form} /> : <CommandList slash={slash} />
}
