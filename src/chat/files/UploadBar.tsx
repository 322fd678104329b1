import { ActivityIndicator, StyleSheet } from 'react-native'
import { dirStyle, isolate, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { swapIn, swapOut } from '@/ui/motion/chatAnim'
import { Moving } from '@/ui/motion/Moving'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles } from '@/ui/theme'
import { NotSent } from '../NotSent'
import type { UploadState } from './uploadsUnderWay'

/** Tells over the composer how far an upload has come, or that it has failed. */
export function UploadBar({ upload }: { upload: UploadState | null }) {
  if (!upload) return null
  const { name, decide } = upload
  if (decide)
    return (
      <Moving entering={swapIn} exiting={swapOut} style={[styles.bar, readingRow()]}>
        <OneLine style={[styles.name, dirStyle(langDir())]}>{name}</OneLine>
        <NotSent onRetry={() => decide(true)} onDiscard={() => decide(false)} />
      </Moving>
    )
  return (
    <Moving
      entering={swapIn}
      exiting={swapOut}
      accessibilityRole="progressbar"
      aria-valuenow={Math.round(upload.fraction * 100)}
      style={[styles.bar, readingRow()]}
    >
      <ActivityIndicator size="small" color={colors.accent} />
      <OneLine style={[styles.name, dirStyle(langDir())]}>
        {t('chat.uploading', { name: isolate(name) })}
      </OneLine>
      <AppText style={styles.part}>{t('chat.percent', { n: Math.round(upload.fraction * 100) })}</AppText>
    </Moving>
  )
}

const styles = StyleSheet.create({
  bar: {
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 16,
    paddingVertical: 8,
    backgroundColor: colors.bgSecondary,
  },
  name: { ...textStyles.note, flex: 1, color: colors.textSecondary },
  part: { ...textStyles.hint, fontFamily: fonts.medium, color: colors.textSecondary },
})
