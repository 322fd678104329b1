import { useCallback, useEffect, useState } from 'react'
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native'
import type { Device } from '@/core/protocol'
import { api } from '@/core/service/api'
import { ApiError } from '@/core/service/apiError'
import { apiErrorText } from '@/core/service/serverErrorText'
import { isRecord } from '@/core/unknownValues'
import { dirStyle, isolate, isolateLtr, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { ConfirmDialog } from '@/ui/layers/ConfirmDialog'
import { LoadFailed } from '@/ui/LoadFailed'
import { PressScale } from '@/ui/motion/PressScale'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'
import { sessionToast } from '@/ui/toast/sessionToast'
import { Card } from '../kit/Card'
import { SettingsPage } from '../kit/SettingsPage'
import { deviceIcon, deviceLabel, deviceState } from './deviceRowRules'

interface DeviceRowProps {
  device: Device
  isEnding?: boolean
  last?: boolean
  onEnd?: () => void
}

function DeviceRow({ device, isEnding = false, last = false, onEnd }: DeviceRowProps) {
  const { activeNow, kind } = device
  const tint = activeNow ? colors.accent : colors.textSecondary
  return (
    <View style={[styles.row, !last && styles.line]}>
      <View style={[styles.tile, activeNow && styles.active]}>
        <Icon name={deviceIcon(kind)} size={19} color={tint} />
      </View>
      <View style={styles.texts}>
        <Text style={[styles.name, textAt('left', langDir())]}>{isolateLtr(deviceLabel(device))}</Text>
        <Text style={[styles.state, textAt('left', langDir()), activeNow && { color: colors.accent }]}>
          {deviceState(device)}
        </Text>
      </View>
      {isEnding && <ActivityIndicator size="small" color={colors.textSecondary} />}
      {onEnd && !isEnding && (
        <PressScale accessibilityRole="button" onPress={onEnd} style={styles.end}>
          <Text maxFontSizeMultiplier={1.2} style={[styles.endText, dirStyle(langDir())]}>
            {t('devices.end')}
          </Text>
        </PressScale>
      )}
    </View>
  )
}

export function DevicesScreen() {
  const [devices, setDevices] = useState<Device[] | null>(null)
  const [hasFailed, setFailed] = useState(false)
  const [asked, setAsked] = useState<Device | null>(null)
  const [ending, setEnding] = useState<Device['id'] | null>(null)

  const load = useCallback(() => {
    setFailed(false)
    api.sessions().then(
      ({ sessions }) => setDevices(Array.isArray(sessions) ? sessions.filter(isRecord) : []),
      () => setFailed(true),
    )
  }, [])
  useEffect(load, [load])

  async function end({ id }: Device): Promise<void> {
    const drop = () => setDevices((list) => list?.filter((device) => device.id !== id) ?? null)
    const say = sessionToast()
    setAsked(null)
    setEnding(id)
    try {
      await api.endSession(id)
      drop()
      say(t('devices.endDone'))
    } catch (error) {
      // Signed out elsewhere in the meantime.
      if (error instanceof ApiError && error.status === 404) drop()
      else say(apiErrorText(error, t('settings.error')))
    }
    setEnding((held) => (held === id ? null : held))
  }

  const own = devices?.find(({ current }) => current)
  const others = devices?.filter(({ current }) => !current) ?? []
  const line = (text: string) => <Text style={[styles.empty, dirStyle(langDir())]}>{text}</Text>
  return (
    <SettingsPage title={t('devices.title')} desc={t('devices.desc')}>
      {devices === null && (
        <Card>
          {hasFailed ? (
            <LoadFailed text={t('devices.unavailable')} onRetry={load} />
          ) : (
            <ActivityIndicator color={colors.accent} style={styles.wait} />
          )}
        </Card>
      )}
      {own && (
        <Card title={t('devices.thisDevice')}>
          <DeviceRow last device={own} />
        </Card>
      )}
      {devices && (
        <Card title={t('devices.others')}>
          {others.length === 0 && line(t('devices.none'))}
          {others.map((device, place) => (
            <DeviceRow
              key={device.id}
              device={device}
              isEnding={device.id === ending}
              last={place === others.length - 1}
              onEnd={() => setAsked(device)}
            />
          ))}
        </Card>
      )}
      <ConfirmDialog
        visible={asked !== null}
        danger
        title={t('devices.end')}
        message={asked ? t('devices.endAsk', { device: isolate(deviceLabel(asked)) }) : ''}
        confirmLabel={t('devices.end')}
        onCancel={() => setAsked(null)}
        onConfirm={() => asked && void end(asked)}
      />
    </SettingsPage>
  )
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 64,
    paddingHorizontal: 14,
    paddingVertical: 10,
  },
  line: { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: colors.border },
  tile: {
    width: 38,
    height: 38,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.bgTertiary,
  },
  active: { backgroundColor: colors.accentSoft },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  name: { ...textStyles.label, color: colors.textPrimary },
  state: { ...textStyles.note, color: colors.textMuted },
  end: {
    minHeight: 34,
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderRadius: 10,
    backgroundColor: colors.dangerSoft,
  },
  endText: { ...textStyles.note, fontFamily: fonts.medium, color: colors.danger },
  empty: { ...textStyles.note, padding: 16, color: colors.textMuted },
  wait: { padding: 20 },
})
