import type { Challenge } from '@/core/protocol'
import { ApiError } from '@/core/service/apiError'
import { parseJson, recordOrNull } from '@/core/unknownValues'
import { ownWindow } from '@/platform/storage/ownWindow'

const NOTE = 'tavik.code'

interface SentCode {
  purpose: string
  challenge: Challenge
}

let last: SentCode | null = null

/**
 * Asks for a one-time code. Whoever goes back from one and asks for the same again is refused until another may be
 * sent: the first still counts, and is given once more. `purpose` tells it from all others.
 */
export async function askForCode<Asked extends Challenge>(
  purpose: string,
  ask: () => Promise<Asked>,
): Promise<Asked> {
  try {
    const challenge = await ask()
    last = { purpose, challenge }
    ownWindow.write(NOTE, JSON.stringify(last))
    return challenge
  } catch (failure) {
    if (!(failure instanceof ApiError) || failure.code !== 'otp_wait') throw failure
    // The page or the app may have been ended while the code was read in another one.
    last ??= recordOrNull<SentCode>(parseJson(ownWindow.read(NOTE)))
    if (last?.purpose !== purpose) throw failure
    return { ...(last.challenge as Asked), resendInS: failure.retryAfterS ?? 0 }
  }
}
