import { useFocusEffect, useLocalSearchParams } from 'expo-router'
import { useCallback, useRef, useState } from 'react'
import { ActivityIndicator, StyleSheet, Text, TextInput, type TextInputProps, View } from 'react-native'
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { tellOutcome } from '@/chat/chat-menu/tellOutcome'
import { api } from '@/core/api'
import { LIMITS, type ServerDetail } from '@/core/protocol'
import { readId } from '@/core/unknownValues'
import { SERVER_ERRORS } from '@/i18n/codeTexts'
import { dirStyle, fieldDir, isolate, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { ViewablePicture } from '@/media/viewer/ViewablePicture'
import { useChannels } from '@/messaging/channels/channelsStore'
import { can, P } from '@/messaging/channels/permissionRules'
import { isTimedOut } from '@/messaging/channels/timeoutRules'
import { useChat } from '@/messaging/chats/chatStore'
import { goHome } from '@/ui/homeTab'
import { Icon } from '@/ui/Icon'
import { ConfirmDialog } from '@/ui/layers/ConfirmDialog'
import { PageHeader } from '@/ui/PageHeader'
import { PressScale } from '@/ui/PressScale'
import { SlowSpinner } from '@/ui/SlowSpinner'
import { textAt } from '@/ui/textAt'
import { colors, fonts } from '@/ui/theme'
import { toast } from '@/ui/toast'
import { ServerLogo } from '../ServerLogo'
import { useOpenServer, useServerDetail } from '../useOpenServer'
import { useServerForm } from './useServerForm'
import { useServerPicture } from './useServerPicture'

const LOGO = 92
const ABOVE_KEYBOARD = 24

export function ServerSettingsScreen() {
  const insets = useSafeAreaInsets()
  const serverId = readId(useLocalSearchParams<{ id: string }>().id)
  useOpenServer(serverId)
  const detail = useServerDetail(serverId)
  useLostRight(detail)

  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <PageHeader title={t('srv.manage.settings')} />
      {detail ? (
        <KeyboardAwareScrollView
          bottomOffset={ABOVE_KEYBOARD}
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={[styles.page, { paddingBottom: insets.bottom + 24 }]}
        >
          <ServerPicture detail={detail} />
          <ServerFields detail={detail} />
          <DangerZone detail={detail} />
        </KeyboardAwareScrollView>
      ) : (
        <View style={styles.waiting}>
          <SlowSpinner />
        </View>
      )}
    </View>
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
          <Text style={styles.removeText}>{t('srv.manage.removeIcon')}</Text>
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
      <Field
        label={t('srv.manage.name')}
        value={name}
        onChangeText={(text) => type({ name: text })}
        maxLength={LIMITS.serverName}
        editable={editable}
      />
      <Field
        label={t('srv.manage.description')}
        placeholder={t('srv.manage.descriptionPh')}
        value={description}
        onChangeText={(text) => type({ description: text })}
        maxLength={LIMITS.serverDescription}
        editable={editable}
        multiline
      />
      {mayManage && (
        <View style={(!isChanged || saving) && styles.faded}>
          <PressScale
            accessibilityRole="button"
            accessibilityLabel={t('common.save')}
            disabled={!isChanged || saving}
            onPress={() => void save()}
            style={styles.save}
          >
            {saving ? (
              <ActivityIndicator color={colors.bgPrimary} />
            ) : (
              <Text style={styles.saveText}>{t('common.save')}</Text>
            )}
          </PressScale>
        </View>
      )}
    </>
  )
}

function Field({ label, style, ...input }: TextInputProps & { label: string }) {
  return (
    <View style={styles.field}>
      <Text style={[styles.label, textAt('left', langDir())]}>{label}</Text>
      <TextInput
        accessibilityLabel={label}
        placeholderTextColor={colors.textMuted}
        cursorColor={colors.accent}
        {...input}
        style={[
          styles.input,
          dirStyle(fieldDir(input.value)),
          input.multiline && styles.multiline,
          !input.editable && styles.fixed,
          style,
        ]}
      />
    </View>
  )
}

/** Only the owner ends a server. */
function DangerZone({ detail: { id, name, ownerId } }: { detail: ServerDetail }) {
  const isOwner = useChat(({ user }) => user?.id === ownerId)
  const [asking, setAsking] = useState(false)
  if (!isOwner) return null
  const remove = async () => {
    setAsking(false)
    const isDone = await tellOutcome(api.deleteServer(id), {
      done: t('srv.manage.deleted'),
      failed: t('srv.manage.deleteFailed'),
      codes: SERVER_ERRORS,
    })
    if (!isDone) return
    void useChannels.getState().loadServers()
    goHome('channels')
  }
  return (
    <View style={styles.danger}>
      <Text style={[styles.label, textAt('left', langDir())]}>{t('srv.manage.dangerZone')}</Text>
      <PressScale
        accessibilityRole="button"
        scaleTo={0.98}
        onPress={() => setAsking(true)}
        style={styles.dangerRow}
      >
        <Icon name="trash" size={19} color={colors.danger} />
        <Text numberOfLines={1} style={[styles.dangerText, textAt('left', langDir())]}>
          {t('srv.manage.deleteServer')}
        </Text>
      </PressScale>
      <ConfirmDialog
        visible={asking}
        danger
        title={t('srv.manage.deleteTitle')}
        message={t('srv.manage.deleteBody', { name: isolate(name) })}
        confirmLabel={t('common.delete')}
        onConfirm={() => void remove()}
        onCancel={() => setAsking(false)}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  waiting: { flex: 1, justifyContent: 'center' },
  page: { gap: 18, paddingHorizontal: 18, paddingTop: 8 },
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
  removeText: { color: colors.danger, fontFamily: fonts.medium, fontSize: 13, lineHeight: 22 },
  field: { gap: 6 },
  label: { color: colors.textSecondary, fontFamily: fonts.medium, fontSize: 12.5, lineHeight: 21 },
  input: {
    height: 46,
    paddingVertical: 0,
    paddingHorizontal: 14,
    borderRadius: 12,
    borderWidth: 1,
    borderColor: colors.borderSubtle,
    backgroundColor: colors.bgTertiary,
    color: colors.textPrimary,
    fontFamily: fonts.regular,
    fontSize: 15,
  },
  multiline: { height: 112, paddingVertical: 11, lineHeight: 24, textAlignVertical: 'top' },
  fixed: { color: colors.textSecondary },
  faded: { opacity: 0.5 },
  save: {
    height: 46,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    backgroundColor: colors.accent,
  },
  saveText: { color: colors.bgPrimary, fontFamily: fonts.bold, fontSize: 15, lineHeight: 25 },
  danger: { gap: 6, marginTop: 12 },
  dangerRow: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    height: 50,
    paddingHorizontal: 14,
    borderRadius: 12,
    backgroundColor: colors.dangerSoft,
  },
  dangerText: { flex: 1, color: colors.danger, fontFamily: fonts.semibold, fontSize: 14.5, lineHeight: 24 },
})
