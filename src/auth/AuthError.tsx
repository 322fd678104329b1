import { useEffect } from 'react'
import { Text } from 'react-native'
import { dirStyle } from '@/i18n/direction'
import { haptic } from '@/ui/haptics'
import { Reveal } from '@/ui/motion/Reveal'
import { authStyles, formDir } from './authStyles'

/** What is wrong with a form. It pushes the rest aside gently instead of making it jump. */
export function AuthError({ text }: { text: string | null }) {
  useEffect(() => {
    if (text) haptic('error')
  }, [text])
  return (
    <Reveal grows visible={text !== null}>
      <Text accessibilityRole="alert" style={[authStyles.error, dirStyle(formDir())]}>
        {text}
      </Text>
    </Reveal>
  )
}
