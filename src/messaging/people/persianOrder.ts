export type Compare = (a: string, b: string) => number

export const byCodeUnits: Compare = (a, b) => (a < b ? -1 : Number(a > b))

/** The order in which Persian readers look for names; plain text order where the device knows no other. */
export function persianOrder(options?: Intl.CollatorOptions): Compare {
  let collator: Intl.Collator | null = null
  return (a, b) => {
    try {
      collator ??= new Intl.Collator('fa', options)
      return collator.compare(a, b)
    } catch {
      return byCodeUnits(a, b)
    }
  }
}
