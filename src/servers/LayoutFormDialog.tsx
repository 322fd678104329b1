import { useState } from 'react'
import { LIMITS, type Channel, type ServerSection } from '@/core/protocol'
import { api } from '@/core/service/api'
import { makeOnce } from '@/core/service/makeOnce'
import { apiErrorText } from '@/core/service/serverErrorText'
import { SERVER_ERRORS } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { readServerDetail } from '@/messaging/channels/serverRecords'
import { FormField } from '@/ui/fields/FormField'
import { FormDialog } from '@/ui/layers/FormDialog'
import { useFormRequest } from '@/ui/layers/useFormRequest'
import { toast } from '@/ui/toast/toast'

/** What the form is for: a channel, a category, or a category that is to be. */
export type LayoutForm =
  { kind: 'channel'; channel: Channel } | { kind: 'section'; section: ServerSection } | { kind: 'newSection' }

const TITLES = {
  channel: 'srv.manage.editChannel',
  section: 'srv.manage.renameCategory',
  newSection: 'srv.manage.newCategory',
} as const
const DONE = {
  channel: 'srv.manage.channelSaved',
  section: 'srv.manage.categorySaved',
  newSection: 'srv.manage.categoryCreated',
} as const

const startOf = (form: LayoutForm | null) => {
  if (form?.kind === 'channel') return { name: form.channel.name, topic: form.channel.description ?? '' }
  return { name: form?.kind === 'section' ? form.section.name : '', topic: '' }
}

async function save(serverId: number, form: LayoutForm, name: string, topic: string): Promise<void> {
  const { details, loadServer } = useChannels.getState()
  if (form.kind === 'newSection') {
    await makeOnce(`category ${name} in ${serverId}`, {
      ask: () => api.createSection(serverId, name),
      isAlike: (section) => section.name === name,
      held: details[serverId]?.sections ?? [],
      look: async () => readServerDetail(await api.server(serverId))?.sections ?? [],
    })
    return
  }
  if (form.kind === 'section') return api.editSection(serverId, form.section.id, name)
  const { id, name: before, description } = form.channel
  // It goes along always, and somebody else may have changed it meanwhile.
  if (name === before) await loadServer(serverId, { quiet: true })
  const held = useChannels.getState().details[serverId]?.channels.find((channel) => channel.id === id)
  const change = { name: name === before ? (held?.name ?? name) : name }
  const hasNewTopic = topic !== (description ?? '')
  return api.editChannel(serverId, id, hasNewTopic ? { ...change, topic: topic || null } : change)
}

interface LayoutFormDialogProps {
  serverId: number
  /** Opens the dialog while given. */
  form: LayoutForm | null
  onClose: () => void
}

/** Names and describes the parts of a server. */
export function LayoutFormDialog({ serverId, form, onClose }: LayoutFormDialogProps) {
  const request = useFormRequest()
  const [opened, setOpened] = useState(form)
  const [fields, setFields] = useState(startOf(form))
  if (form !== opened) {
    setOpened(form)
    setFields(startOf(form))
  }
  const kind = form?.kind ?? 'channel'
  const hasTopic = form?.kind === 'channel' && form.channel.type !== 'voice'
  const close = () => {
    request.reset()
    onClose()
  }
  const edit = (change: Partial<typeof fields>) => {
    request.setError(null)
    setFields((now) => ({ ...now, ...change }))
  }

  const submit = async () => {
    if (!form) return
    const sent = await request.send(
      () => save(serverId, form, fields.name.trim(), fields.topic.trim()),
      (failure) => apiErrorText(failure, t('srv.manage.saveFailed'), SERVER_ERRORS),
    )
    if (!sent) return
    toast(t(DONE[form.kind]), '✅')
    if (sent.isOpen) close()
    void useChannels.getState().loadServer(serverId, { quiet: true })
  }

  return (
    <FormDialog
      visible={form !== null}
      title={t(TITLES[kind])}
      submitLabel={t(kind === 'newSection' ? 'srv.manage.categoryCreate' : 'common.save')}
      error={request.error}
      submitting={request.submitting}
      canSubmit={fields.name.trim() !== ''}
      onSubmit={() => void submit()}
      onClose={close}
    >
      <FormField
        label={t(kind === 'channel' ? 'channel.name' : 'srv.manage.categoryName')}
        value={fields.name}
        onChangeText={(name) => edit({ name })}
        maxLength={LIMITS.channelName}
        autoFocus
        submits={!hasTopic}
      />
      {hasTopic && (
        <FormField
          label={t('srv.manage.channelTopic')}
          placeholder={t('srv.manage.channelTopicPh')}
          value={fields.topic}
          onChangeText={(topic) => edit({ topic })}
          maxLength={LIMITS.channelTopic}
          multiline
        />
      )}
    </FormDialog>
  )
}
