type Compare = (a: string, b: string) => number

export const byCodeUnits: Compare = (a, b) => (a < b ? -1 : Number(a > b))

/** As readers of the language look for names, or of the device's own; plain text order where it knows none. */
export function readersOrder(language?: string, options?: Intl.CollatorOptions): Compare {
  let collator: Intl.Collator | null = null
  return (a, b) => {
    try {
      collator ??= new Intl.Collator(language, options)
      return collator.compare(a, b)
    } catch {
      return byCodeUnits(a, b)
    }
  }
}

export const persianOrder = (options?: Intl.CollatorOptions): Compare => readersOrder('fa', options)
