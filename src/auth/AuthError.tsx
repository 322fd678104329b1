import { useEffect } from 'react'
import { haptic } from '@/ui/haptics'
import { Reveal } from '@/ui/motion/Reveal'
import { AppText } from '@/ui/text/AppText'
import { authStyles } from './authStyles'

/** What is wrong with a form. It pushes the rest aside gently instead of making it jump. */
export function AuthError({ text }: { text: string | null }) {
  useEffect(() => {
    if (text) haptic('error')
  }, [text])
  return (
    <Reveal grows visible={text !== null}>
      <AppText accessibilityRole="alert" style={authStyles.error}>
        {text}
      </AppText>
    </Reveal>
  )
}
