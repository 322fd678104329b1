import { StyleSheet, Text, View } from 'react-native'
import { useTextSizes } from '@/chat/bubble/chatSized'
import { setPrefs, usePrefs } from '@/core/prefs'
import { CHAT_SCALES, DEFAULT_PREFS } from '@/core/prefsRules'
import { dirStyle, writtenDir } from '@/i18n/direction'
import { t, type TextKey } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'
import { Card } from '../kit/Card'
import { Choice } from '../kit/Choice'
import { LinkButton } from '../kit/LinkButton'
import { Note } from '../kit/Note'
import { SettingsPage } from '../kit/SettingsPage'

const DENSITIES = [
  { value: 'cozy', icon: 'rows', label: 'settings.cozy', desc: 'settings.cozyDesc' },
  { value: 'compact', icon: 'lines', label: 'settings.compact', desc: 'settings.compactDesc' },
] as const satisfies { value: string; icon: IconName; label: TextKey; desc: TextKey }[]

const SCALE_LABELS: Partial<Record<number, TextKey>> = {
  90: 'settings.scaleSmall',
  100: 'settings.scaleNormal',
  115: 'settings.scaleLarge',
  130: 'settings.scaleLarger',
}

function scaleOption(scale: number) {
  const percent = t('settings.percent', { n: scale })
  const label = SCALE_LABELS[scale]
  return { value: scale, label: label ? t(label) : percent, desc: percent }
}

function Preview() {
  const isCompact = usePrefs((prefs) => prefs.density === 'compact')
  const { text } = useTextSizes()
  const line = (words: string) => [styles.text, text, dirStyle(writtenDir(words))]
  const [from, to] = [t('settings.previewIn'), t('settings.previewOut')]
  return (
    <View style={[styles.preview, { gap: isCompact ? 2 : 8 }]}>
      <View style={[styles.bubble, styles.from]}>
        <Text style={line(from)}>{from}</Text>
      </View>
      <View style={[styles.bubble, styles.to]}>
        <Text style={[line(to), styles.toText]}>{to}</Text>
      </View>
    </View>
  )
}

export function AppearanceSettings() {
  const density = usePrefs((prefs) => prefs.density)
  const scale = usePrefs((prefs) => prefs.chatScale)
  // A stored size of an earlier version keeps its place.
  const scales = [...new Set([...CHAT_SCALES, scale])].sort((one, other) => one - other)
  const reset = (
    <LinkButton
      label={t('settings.resetDefault')}
      onPress={() => setPrefs({ chatScale: DEFAULT_PREFS.chatScale })}
    />
  )
  return (
    <SettingsPage title={t('settings.appearance')} desc={t('settings.appearanceDesc')}>
      <Card title={t('settings.density')} padded>
        <Choice
          label={t('settings.density')}
          value={density}
          options={DENSITIES.map(({ value, icon, label, desc }) => ({
            value,
            label: t(label),
            desc: t(desc),
            icon: <Icon name={icon} size={18} color={value === density ? colors.accent : colors.textMuted} />,
          }))}
          onChange={(value) => setPrefs({ density: value })}
        />
      </Card>
      <Card
        title={t('settings.chatScale')}
        right={scale === DEFAULT_PREFS.chatScale ? undefined : reset}
        padded
      >
        <View style={styles.scale}>
          <AppText style={styles.desc}>{t('settings.chatScaleDesc')}</AppText>
          <Choice
            label={t('settings.chatScale')}
            value={scale}
            options={scales.map(scaleOption)}
            onChange={(value) => setPrefs({ chatScale: value })}
          />
          <Preview />
        </View>
      </Card>
      <Note>{t('settings.appearanceNote')}</Note>
    </SettingsPage>
  )
}

const styles = StyleSheet.create({
  scale: { gap: 12 },
  desc: { ...textStyles.note, color: colors.textMuted },
  preview: { padding: 12, borderRadius: 14, backgroundColor: colors.bgPrimary },
  bubble: { maxWidth: '85%', paddingHorizontal: 12, paddingVertical: 7, borderRadius: 16 },
  from: { alignSelf: 'flex-start', borderBottomLeftRadius: 5, backgroundColor: colors.bubbleOther },
  to: { alignSelf: 'flex-end', borderBottomRightRadius: 5, backgroundColor: colors.bubbleMine },
  text: { color: colors.textPrimary, fontFamily: fonts.regular },
  toText: { color: colors.bubbleMineText },
})
