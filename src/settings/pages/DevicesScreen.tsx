import { useCallback, useEffect, useState } from 'react'
import { ActivityIndicator, StyleSheet } from 'react-native'
import type { Device } from '@/core/protocol'
import { api } from '@/core/service/api'
import { ApiError } from '@/core/service/apiError'
import { apiErrorText } from '@/core/service/serverErrorText'
import { isRecord } from '@/core/unknownValues'
import { isolate, isolateLtr } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { ConfirmDialog } from '@/ui/layers/ConfirmDialog'
import { LoadFailed } from '@/ui/LoadFailed'
import { RowButton } from '@/ui/RowButton'
import { AppText } from '@/ui/text/AppText'
import { colors, textStyles } from '@/ui/theme'
import { sessionToast } from '@/ui/toast/sessionToast'
import { Card } from '../kit/Card'
import { EntryRow, EntryTile } from '../kit/EntryRow'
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
  return (
    <EntryRow
      mark={
        <EntryTile live={activeNow}>
          <Icon name={deviceIcon(kind)} size={19} color={activeNow ? colors.accent : colors.textSecondary} />
        </EntryTile>
      }
      name={isolateLtr(deviceLabel(device))}
      note={deviceState(device)}
      live={activeNow}
      lined={!last}
    >
      {onEnd && <RowButton look="danger" text={t('devices.end')} busy={isEnding} onPress={onEnd} />}
    </EntryRow>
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
  const line = (text: string) => <AppText style={styles.empty}>{text}</AppText>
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
  empty: { ...textStyles.note, padding: 16, color: colors.textMuted },
  wait: { padding: 20 },
})
