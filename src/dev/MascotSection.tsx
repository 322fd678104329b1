import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { AuthSpaceObjects } from '@/auth/frame/AuthSpaceObjects'
import { AuthMascot } from '@/auth/mascot/AuthMascot'
import { AuthMascotContext, MascotController } from '@/auth/mascot/mascotController'
import { DevButton, say, Section } from './DevParts'

const FIELD = 'field'
const SECRET = 'secret'

/** The cat without a form: each button reports what a field would. */
export function MascotSection() {
  const [controller] = useState(() => new MascotController())
  const [typed, setTyped] = useState(0)

  const type = () => {
    const caret = (typed + 8) % 48
    setTyped(caret)
    controller.setRect(FIELD, { x: 0, y: 600, width: 400, height: 54 })
    controller.setCaret(FIELD, caret)
    controller.focus(FIELD, true)
  }
  const ask = (secret: 'hidden' | 'shown') => {
    controller.setSecret(SECRET, secret)
    controller.focus(SECRET, true)
  }
  const leave = () => {
    controller.blur(FIELD)
    controller.blur(SECRET)
  }

  return (
    <Section title={say('گربه', 'Mascot')}>
      <View testID="mascot" style={styles.stage}>
        <AuthSpaceObjects langSwitch={false} />
        <AuthMascotContext.Provider value={controller}>
          <AuthMascot />
        </AuthMascotContext.Provider>
      </View>
      <DevButton testID="mascot-type" label={say('نوشتن', 'Type')} onPress={type} />
      <DevButton testID="mascot-secret" label={say('رمز', 'Password')} onPress={() => ask('hidden')} />
      <DevButton testID="mascot-shown" label={say('دیدن رمز', 'Show it')} onPress={() => ask('shown')} />
      <DevButton testID="mascot-leave" label={say('رها کردن', 'Leave')} onPress={leave} />
    </Section>
  )
}

const styles = StyleSheet.create({ stage: { width: '100%', height: 250, justifyContent: 'center' } })
