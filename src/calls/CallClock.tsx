import { useIsFocused } from 'expo-router'
import { minutesText } from '@/i18n/format'
import { localDigits, t } from '@/i18n/text'
import { OneLine } from '@/ui/text/OneLine'
import type { OneLineProps } from '@/ui/text/oneLineTypes'
import { steadyDigits } from '@/ui/text/steadyDigits'
import { useNow } from '@/ui/useNow'
import { awayLine, useCall } from './callStore'

/** 09:05, and 75:03 after an hour. */
function formatDuration(ms: number): string {
  return localDigits(minutesText(Math.max(0, Math.floor(ms / 1000))).padStart(5, '0'))
}

/** How long the call has run; or that the user is not heard for now. */
export function CallClock({ since, style, ...rest }: Omit<OneLineProps, 'children'> & { since: number }) {
  // Not on the screens behind.
  const now = useNow(Date.now, useIsFocused() ? 1000 : null)
  const away = useCall(awayLine)
  return (
    <OneLine {...rest} style={[style, steadyDigits()]}>
      {away ? t(`call.${away}`) : formatDuration(now - since)}
    </OneLine>
  )
}
