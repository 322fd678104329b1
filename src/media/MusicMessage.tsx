import { StyleSheet, Text, View } from 'react-native'
import { dirStyle, langDir, writtenDir } from '@/i18n/direction'
import { formatFileSize } from '@/i18n/format'
import { t } from '@/i18n/text'
import type { Message } from '@/messaging/messages/records'
import { textAt } from '@/ui/textAt'
import { colors, fonts, whiteA } from '@/ui/theme'
import { AudioDisc } from './AudioDisc'
import { titleFromFileName } from './trackRules'

export function MusicMessage({ message, isOwn }: { message: Message; isOwn: boolean }) {
  const title = titleFromFileName(message.fileName) || t('chat.audioFile')
  return (
    <View style={styles.row}>
      <AudioDisc message={message} isOwn={isOwn} label={title} />
      <View style={styles.words}>
        <Text
          numberOfLines={1}
          style={[
            styles.title,
            { color: isOwn ? colors.bubbleMineText : colors.textPrimary },
            dirStyle(writtenDir(title)),
          ]}
        >
          {title}
        </Text>
        <Text
          style={[styles.size, { color: isOwn ? whiteA(0.75) : colors.textMuted }, textAt('left', langDir())]}
        >
          {formatFileSize(message.fileSize) || ' '}
        </Text>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  row: { width: 220, flexDirection: 'row', alignItems: 'center', gap: 10 },
  words: { flex: 1, gap: 2 },
  title: { fontFamily: fonts.medium, fontSize: 13 },
  size: { fontFamily: fonts.regular, fontSize: 10.5 },
})
