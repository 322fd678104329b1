import { useState } from 'react'
import { Pressable, StyleSheet, Text, View } from 'react-native'
import type { MusicCard } from '@/core/protocol'
import { dirStyle, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { colors, fonts, textStyles } from '@/ui/theme'
import { BotText } from '../BotText'
import { CardHeading } from './CardHeading'

const LINES = 12
const CHARACTERS = 700

/** The words of a song; long ones open at a tap. */
export function Lyrics({ card }: { card: MusicCard }) {
  const { title = '', artist, text = '' } = card
  const isLong = text.split('\n').length > LINES || text.length > CHARACTERS
  const [open, setOpen] = useState(false)
  const folded = isLong && !open
  return (
    <>
      <CardHeading icon="lyrics" text={t('music.lyricsTitle')} />
      <Text numberOfLines={2} style={[styles.title, dirStyle(writtenDir(title))]}>
        {title}
        {artist && <Text style={styles.artist}>{` — ${artist}`}</Text>}
      </Text>
      <Pressable
        accessibilityRole={isLong ? 'button' : undefined}
        aria-expanded={isLong ? open : undefined}
        disabled={!isLong}
        onPress={() => setOpen(!open)}
      >
        <BotText lines={folded ? LINES : undefined} style={styles.text}>
          {text}
        </BotText>
        {folded && (
          <View style={styles.more}>
            <Icon name="chevron-down" size={16} color={colors.textMuted} />
          </View>
        )}
      </Pressable>
    </>
  )
}

const styles = StyleSheet.create({
  title: { ...textStyles.body, fontFamily: fonts.bold, color: colors.textHeading },
  artist: { color: colors.textMuted, fontFamily: fonts.regular },
  text: { ...textStyles.note, color: colors.textPrimary },
  more: { alignItems: 'center', paddingTop: 2 },
})
