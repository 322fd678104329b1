import { Pressable, StyleSheet, View } from 'react-native'
import { type ChannelType, LIMITS } from '@/core/protocol'
import { apiErrorText } from '@/core/service/serverErrorText'
import { SERVER_ERRORS } from '@/i18n/codeTexts'
import { t, type TextKey } from '@/i18n/text'
import { ChannelGlyph } from '@/messaging/channels/ChannelGlyph'
import { knownServer, type NewChannel } from '@/messaging/channels/channelsState'
import { useChannels } from '@/messaging/channels/channelsStore'
import { FormField } from '@/ui/fields/FormField'
import { haptic } from '@/ui/haptics'
import { FormDialog } from '@/ui/layers/FormDialog'
import { useEmptyForm } from '@/ui/layers/useEmptyForm'
import { AppText } from '@/ui/text/AppText'
import { Highlight } from '@/ui/text/Highlight'
import { accentA, colors, fonts, textStyles } from '@/ui/theme'
import { toast } from '@/ui/toast/toast'

type MadeType = NewChannel['type']

const CHANNEL_TYPE_CHOICES = [
  { type: 'text', label: 'channel.typeText' },
  { type: 'voice', label: 'channel.typeVoice' },
  { type: 'announce', label: 'channel.typeAnnounce' },
] as const satisfies { type: ChannelType; label: TextKey }[]

const EMPTY = { name: '', type: 'text' as MadeType }

interface CreateChannelDialogProps {
  serverId: number
  /** The category of the new channel, null for none; undefined while the dialog is closed. */
  sectionId: number | null | undefined
  onClose: () => void
}

export function CreateChannelDialog({ serverId, sectionId, onClose }: CreateChannelDialogProps) {
  const { fields, edit, send, dialog } = useEmptyForm(EMPTY, onClose)
  const { name, type } = fields

  const create = async () => {
    const server = knownServer(useChannels.getState(), serverId)
    // Somebody may have deleted the category meanwhile: its channels then stand without one.
    const section = server?.sections.find(({ id }) => id === sectionId)
    const channel = { name: name.trim(), type, sectionId: section?.id ?? null }
    const sent = await send(
      () => useChannels.getState().createChannel(serverId, channel),
      (failure) => apiErrorText(failure, t('channel.createFailed'), SERVER_ERRORS),
    )
    if (!sent) return
    toast(t('channel.created'), '✅')
    if (sent.isOpen) onClose()
  }

  return (
    <FormDialog
      {...dialog}
      visible={sectionId !== undefined}
      title={t('channel.createTitle')}
      submitLabel={t('channel.createBtn')}
      canSubmit={name.trim() !== ''}
      onSubmit={() => void create()}
    >
      <TypeChoice type={type} onChoose={(type) => edit({ type })} />
      <FormField
        label={t('channel.name')}
        placeholder={t(type === 'voice' ? 'channel.voiceNamePh' : 'channel.textNamePh')}
        value={name}
        onChangeText={(name) => edit({ name })}
        maxLength={LIMITS.channelName}
        autoFocus
        submits
      />
    </FormDialog>
  )
}

function TypeChoice({ type, onChoose }: { type: MadeType; onChoose: (type: MadeType) => void }) {
  const choose = (next: MadeType) => {
    if (next === type) return
    haptic('select')
    onChoose(next)
  }
  return (
    <View>
      <AppText style={styles.label}>{t('channel.type')}</AppText>
      <View role="radiogroup" style={styles.choices}>
        {CHANNEL_TYPE_CHOICES.map((choice) => {
          const chosen = choice.type === type
          const color = chosen ? colors.accent : colors.textSecondary
          return (
            <Pressable
              key={choice.type}
              role="radio"
              aria-checked={chosen}
              onPress={() => choose(choice.type)}
              style={[styles.choice, chosen && styles.chosen]}
            >
              <Highlight on={chosen} color={accentA(0.08)} radius={11} />
              <ChannelGlyph type={choice.type} color={color} size={17} />
              <AppText
                numberOfLines={1}
                adjustsFontSizeToFit
                minimumFontScale={0.7}
                style={[styles.choiceText, { color }]}
              >
                {t(choice.label)}
              </AppText>
            </Pressable>
          )
        })}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  label: { ...textStyles.hint, fontFamily: fonts.medium, marginBottom: 6, color: colors.textSecondary },
  choices: { flexDirection: 'row', gap: 8 },
  choice: {
    flex: 1,
    // A long word takes room from the short ones.
    minWidth: 'auto',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 2,
    height: 56,
    paddingHorizontal: 2,
    borderRadius: 12,
    borderWidth: 1,
    borderColor: colors.borderSubtle,
    backgroundColor: colors.bgTertiary,
  },
  chosen: { borderColor: colors.accent },
  choiceText: { ...textStyles.hint, fontFamily: fonts.medium },
})
