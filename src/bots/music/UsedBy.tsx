import { StyleSheet, Text } from 'react-native'
import { firstCharacters } from '@/core/textCut'
import { isolate } from '@/i18n/direction'
import { tRaw } from '@/i18n/text'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'

const NAME_MAX = 80

/** Who used which command. */
export function UsedBy({ name, cmd }: { name: string; cmd: string }) {
  const shown = (text: string) => isolate(firstCharacters(text, NAME_MAX))
  return (
    <AppText numberOfLines={2} style={styles.line}>
      {tRaw('music.usedCmd')
        .split(/(\{\w+\})/)
        .map((part, at) => {
          if (part === '{name}')
            return (
              <Text key={at} style={styles.name}>
                {shown(name)}
              </Text>
            )
          if (part === '{cmd}')
            return (
              <Text key={at} style={styles.command}>
                {shown(cmd)}
              </Text>
            )
          return part
        })}
    </AppText>
  )
}

const styles = StyleSheet.create({
  line: { ...textStyles.hint, color: colors.textMuted },
  name: { color: colors.textSecondary, fontFamily: fonts.bold },
  command: { fontFamily: fonts.medium },
})
