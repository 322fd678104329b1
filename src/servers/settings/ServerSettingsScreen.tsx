import { useFocusEffect, useLocalSearchParams } from 'expo-router'
import { useCallback, useRef, useState } from 'react'
import { ActivityIndicator, StyleSheet, View } from 'react-native'
import { LIMITS, type ServerDetail } from '@/core/protocol'
import { readId } from '@/core/unknownValues'
import { SERVER_ERRORS } from '@/i18n/codeTexts'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { ViewablePicture } from '@/media/viewer/ViewablePicture'
import { useChannels } from '@/messaging/channels/channelsStore'
import { can, P } from '@/messaging/channels/permissionRules'
import { isTimedOut } from '@/messaging/channels/timeoutRules'
import { useChat } from '@/messaging/chats/chatStore'
import { BusyButton } from '@/ui/BusyButton'
import { FormField } from '@/ui/fields/FormField'
import { Icon } from '@/ui/Icon'
import { ConfirmDialog } from '@/ui/layers/ConfirmDialog'
import { PressScale } from '@/ui/motion/PressScale'
import { Page } from '@/ui/Page'
import { SlowSpinner } from '@/ui/SlowSpinner'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'
import { tellOutcome } from '@/ui/toast/tellOutcome'
import { toast } from '@/ui/toast/toast'
import { useBusy } from '@/ui/useBusy'
import { ServerLogo } from '../ServerLogo'
import { useBackToServer } from '../useBackToServer'
import { useOpenServer, useServerDetail } from '../useOpenServer'
import { useServerForm } from './useServerForm'
import { useServerPicture } from './useServerPicture'

const LOGO = 92

export function ServerSettingsScreen() {
  const serverId = readId(useLocalSearchParams<{ id: string }>().id)
  useOpenServer(serverId)
  const goBack = useBackToServer(serverId)
  const detail = useServerDetail(serverId)
  useLostRight(detail)

  return (
    <Page title={t('srv.manage.settings')} onBack={goBack}>
      {detail ? (
        <>
          <ServerPicture detail={detail} />
          <ServerFields detail={detail} />
          <DangerZone detail={detail} />
        </>
      ) : (
        <SlowSpinner style={styles.waiting} />
      )}
    </Page>
  )
}

/** Says why the fields are closed when the right to change them is taken away meanwhile. */
function useLostRight(detail: ServerDetail | undefined): void {
  const had = useRef(false)
  const has = can(detail, P.MANAGE_SERVER)
  // A time-out tells of itself.
  const isTold = !detail || isTimedOut(detail)
  useFocusEffect(
    useCallback(() => {
      if (had.current && !has && !isTold) toast(t('srv.errNoPermission'))
      had.current = has
    }, [has, isTold]),
  )
}

function ServerPicture({ detail }: { detail: ServerDetail }) {
  const mayManage = can(detail, P.MANAGE_SERVER)
  const { busy, pick, remove } = useServerPicture(detail.id)
  return (
    <View style={styles.picture}>
      <View>
        <ViewablePicture
          uri={detail.icon}
          size={LOGO}
          onEmpty={mayManage ? pick : undefined}
          label={detail.icon ? undefined : t('srv.manage.changeIcon')}
        >
          <ServerLogo server={detail} size={LOGO} />
        </ViewablePicture>
        {mayManage && (
          <PressScale
            accessibilityRole="button"
            accessibilityLabel={t('srv.manage.changeIcon')}
            disabled={busy}
            scaleTo={0.9}
            onPress={pick}
            style={styles.camera}
          >
            {busy ? (
              <ActivityIndicator size="small" color={colors.bgPrimary} />
            ) : (
              <Icon name="camera" size={16} color={colors.bgPrimary} />
            )}
          </PressScale>
        )}
      </View>
      {mayManage && detail.icon && (
        <PressScale accessibilityRole="button" disabled={busy} hitSlop={8} onPress={remove}>
          <AppText style={styles.removeText}>{t('srv.manage.removeIcon')}</AppText>
        </PressScale>
      )}
    </View>
  )
}

function ServerFields({ detail }: { detail: ServerDetail }) {
  const mayManage = can(detail, P.MANAGE_SERVER)
  const { name, description, isChanged, saving, type, save } = useServerForm(detail.id, detail)
  const editable = mayManage && !saving
  return (
    <>
      <FormField
        label={t('srv.manage.name')}
        value={name}
        onChangeText={(name) => type({ name })}
        maxLength={LIMITS.serverName}
        editable={editable}
        style={!editable && styles.fixed}
      />
      <FormField
        label={t('srv.manage.description')}
        placeholder={t('srv.manage.descriptionPh')}
        value={description}
        onChangeText={(description) => type({ description })}
        maxLength={LIMITS.serverDescription}
        editable={editable}
        multiline
        style={[styles.description, !editable && styles.fixed]}
      />
      {mayManage && (
        <BusyButton
          label={t('common.save')}
          busy={saving}
          disabled={!isChanged}
          onPress={() => void save()}
        />
      )}
    </>
  )
}

/** Only the owner ends a server. */
function DangerZone({ detail: { id, name, ownerId } }: { detail: ServerDetail }) {
  const isOwner = useChat(({ user }) => user?.id === ownerId)
  const [asking, setAsking] = useState(false)
  const { busy, run } = useBusy()
  if (!isOwner) return null
  const remove = () => {
    setAsking(false)
    void run(() =>
      tellOutcome(useChannels.getState().deleteServer(id), {
        done: t('srv.manage.deleted'),
        failed: t('srv.manage.deleteFailed'),
        codes: SERVER_ERRORS,
      }),
    )
  }
  return (
    <View style={styles.danger}>
      <AppText style={styles.label}>{t('srv.manage.dangerZone')}</AppText>
      <BusyButton
        look="danger"
        label={t('srv.manage.deleteServer')}
        busy={busy}
        icon={<Icon name="trash" size={18} color={colors.danger} />}
        onPress={() => setAsking(true)}
      />
      <ConfirmDialog
        visible={asking}
        danger
        title={t('srv.manage.deleteTitle')}
        message={t('srv.manage.deleteBody', { name: isolate(name) })}
        confirmLabel={t('common.delete')}
        onConfirm={remove}
        onCancel={() => setAsking(false)}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  waiting: { paddingTop: 120 },
  picture: { alignItems: 'center', gap: 12 },
  camera: {
    position: 'absolute',
    right: -2,
    bottom: -2,
    width: 34,
    height: 34,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 17,
    borderWidth: 3,
    borderColor: colors.bgPrimary,
    backgroundColor: colors.accent,
  },
  removeText: { ...textStyles.note, fontFamily: fonts.medium, color: colors.danger },
  description: { height: 112, lineHeight: 24 },
  fixed: { color: colors.textSecondary },
  danger: { marginTop: 12 },
  label: { ...textStyles.hint, fontFamily: fonts.medium, marginBottom: 6, color: colors.textSecondary },
})
