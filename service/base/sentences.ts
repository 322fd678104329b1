import { faText, type TextKey } from '@/i18n/text'

/** The Persian sentence of a text key. The app recognises these sentences word for word. */
export function sentence(key: TextKey, values: Record<string, string | number> = {}): string {
  return faText(key).replace(/\{(\w+)\}/g, (hole, name: string) => {
    const value = values[name] ?? hole
    return typeof value === 'number' ? value.toLocaleString('fa-IR', { useGrouping: false }) : value
  })
}
