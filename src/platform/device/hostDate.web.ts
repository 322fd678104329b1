/** When the host of this page answers, which is now: nobody can have kept the answer to a new address. */
export async function hostDate(): Promise<string | null> {
  if (typeof window === 'undefined') return null
  const answer = await fetch(`/?${Math.random()}`, { method: 'HEAD', cache: 'no-store' }).catch(() => null)
  return answer?.headers.get('date') ?? null
}
