import { StyleSheet, View } from 'react-native'
import { useCall } from '@/calls/callStore'
import { Reveal } from '@/ui/motion/Reveal'
import { CallBox } from './CallBox'
import { IdleVoiceControls } from './IdleVoiceControls'

/** The running call at the foot of a screen. `idle`: without a call the user's own switches stand there. */
export function CallMiniBar({ idle = true }: { idle?: boolean }) {
  const call = useCall((state) => state.call)
  const isOutgoing = useCall(({ phase }) => phase === 'outgoing')
  return (
    <View style={styles.bar}>
      <Reveal visible={call !== null} from="bottom" grows>
        {call && (
          <View style={styles.content}>
            <CallBox call={call} isOutgoing={isOutgoing} />
          </View>
        )}
      </Reveal>
      {idle && (
        <Reveal visible={call === null} from="bottom" grows>
          <View style={styles.content}>
            <IdleVoiceControls />
          </View>
        </Reveal>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  bar: { paddingHorizontal: 10 },
  // Inside of what opens and closes, or the screen would jump by it.
  content: { paddingBottom: 8 },
})
