import { StyleSheet, useWindowDimensions, View } from 'react-native'
import type { MediaItem } from '@/media/openMediaFrom'
import { botCardWidth, interactionOf } from './botMessageRules'
import { Embeds } from './embeds/Embeds'
import { MessageComponents } from './embeds/MessageComponents'
import { BotCard } from './music/BotCard'
import { botCardOf } from './music/musicCardRules'
import { UsedBy } from './music/UsedBy'
import type { BotMessage } from './usePress'

/** Stands above the words of a message that answers a command. */
export function BotHeader({ m }: { m: BotMessage }) {
  const interaction = interactionOf(m)
  if (!interaction) return null
  return (
    <View style={styles.header}>
      <UsedBy name={interaction.userName} cmd={`/${interaction.name}`} />
    </View>
  )
}

interface BotBodyProps {
  m: BotMessage
  /** It answers; the copy that a menu lifts does not. */
  live: boolean
  withAvatar: boolean
  onOpenMedia?: (item: MediaItem) => void
}

/** What a bot has put under the words of its message. */
export function BotBody({ m, live, withAvatar, onOpenMedia }: BotBodyProps) {
  const width = botCardWidth(useWindowDimensions().width, withAvatar)
  return (
    <View style={styles.body}>
      {botCardOf(m) ? (
        <BotCard m={m} live={live} width={width} />
      ) : (
        <>
          <Embeds m={m} width={width} live={live} onOpenMedia={onOpenMedia} />
          <MessageComponents m={m} width={width} live={live} />
        </>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  header: { paddingTop: 6, paddingHorizontal: 12, marginBottom: 2 },
  // The time of the message stands under it.
  body: { alignSelf: 'flex-start', paddingTop: 6, paddingHorizontal: 6, paddingBottom: 24 },
})
