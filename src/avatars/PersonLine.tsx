import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { writtenDir } from '@/i18n/direction'
import { NameWithOwn } from '@/messaging/people/SavedName'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'

interface PersonLineProps {
  avatar: ReactNode
  name: string
  /** What they call themselves, where it is another name. */
  own?: string | null
  /** Behind the name. */
  mark?: ReactNode
  /** Before the second line. */
  badge?: ReactNode
  /** The second line; '' is none. */
  about?: string
  /** They are there right now. */
  live?: boolean
}

/** Somebody in a list: the picture, the name and a word about them. */
export function PersonLine({ avatar, name, own, mark, badge, about = '', live = false }: PersonLineProps) {
  return (
    <View style={styles.line}>
      {avatar}
      <View style={styles.words}>
        <View style={styles.first}>
          <NameWithOwn name={name} own={own} style={[styles.name, textAt('left', writtenDir(name))]} />
          {mark}
        </View>
        {(badge || about !== '') && (
          <View style={styles.second}>
            {badge}
            {about !== '' && (
              <OneLine style={[styles.about, live && styles.live, textAt('left', writtenDir(about))]}>
                {about}
              </OneLine>
            )}
          </View>
        )}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  line: { flex: 1, minWidth: 0, flexDirection: 'row', alignItems: 'center', gap: 12 },
  words: { flex: 1, minWidth: 0 },
  first: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  second: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  name: { ...textStyles.label, fontFamily: fonts.semibold, flexShrink: 1, color: colors.textHeading },
  about: { ...textStyles.note, flexShrink: 1, color: colors.textMuted },
  live: { color: colors.accent },
})
