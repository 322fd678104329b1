import { StyleSheet, View } from 'react-native'
import { isInCall, useCall } from '@/calls/callStore'
import { setPrefs, usePrefs } from '@/core/prefs'
import type { Prefs } from '@/core/prefsRules'
import { t, type TextKey } from '@/i18n/text'
import { AppText } from '@/ui/text/AppText'
import { colors, textStyles } from '@/ui/theme'
import { Card } from '../kit/Card'
import { Choice } from '../kit/Choice'
import { Note } from '../kit/Note'
import { SettingsPage } from '../kit/SettingsPage'
import { PrefToggle } from './PrefToggle'
import { VadSensitivity } from './VadSensitivity'

const CAMERAS = [
  { value: 'front', label: 'settings.cameraFront' },
  { value: 'back', label: 'settings.cameraBack' },
] as const satisfies { value: Prefs['cameraFacing']; label: TextKey }[]

export function VoiceSettings() {
  const inCall = useCall(isInCall)
  const camera = usePrefs((prefs) => prefs.cameraFacing)
  return (
    <SettingsPage title={t('settings.voice')} desc={t('settings.voiceDesc')}>
      {inCall && <Note tone="info">{t('settings.voiceInCall')}</Note>}
      <Card title={t('settings.microphone')} padded>
        <VadSensitivity />
      </Card>
      <Card title={t('settings.processing')}>
        <PrefToggle name="noiseSuppression" label="settings.noiseSuppression" />
        <PrefToggle name="echoCancellation" label="settings.echoCancellation" />
        <PrefToggle last name="autoGainControl" label="settings.autoGain" />
      </Card>
      <Note>{t('settings.processingNote')}</Note>
      <Card title={t('settings.calls')}>
        <PrefToggle last name="speakerDefault" label="settings.speakerDefault" />
      </Card>
      <Card title={t('settings.videoCamera')} padded>
        <View style={styles.camera}>
          <Choice
            label={t('settings.videoCamera')}
            value={camera}
            options={CAMERAS.map(({ value, label }) => ({ value, label: t(label) }))}
            onChange={(value) => setPrefs({ cameraFacing: value })}
          />
          <AppText style={styles.desc}>{t('settings.videoCameraDesc')}</AppText>
        </View>
      </Card>
    </SettingsPage>
  )
}

const styles = StyleSheet.create({
  camera: { gap: 10 },
  desc: { ...textStyles.note, color: colors.textMuted },
})
