import { useState } from 'react'
import { FormField } from '@/ui/fields/FormField'
import { ConfirmDialog } from '@/ui/layers/ConfirmDialog'
import { FormDialog } from '@/ui/layers/FormDialog'
import { DevButton, say, Section } from './DevParts'

export function DialogSection() {
  const [asking, setAsking] = useState(false)
  const [form, setForm] = useState(false)
  const [name, setName] = useState('')
  const [about, setAbout] = useState('')
  const [error, setError] = useState<string | null>(null)
  const [submitting, setSubmitting] = useState(false)

  const submit = () => {
    setError(null)
    setSubmitting(true)
    setTimeout(() => {
      setSubmitting(false)
      setError(say('این نام پیش\u200cتر گرفته شده است', 'This name is taken'))
    }, 700)
  }

  return (
    <Section title={say('گفتگوهای کوچک', 'Dialogs')}>
      <DevButton
        testID="confirm-open"
        label={say('پرسش', 'Question')}
        onPress={() => setAsking((old) => !old)}
      />
      <DevButton testID="form-open" label={say('فرم', 'Form')} onPress={() => setForm((old) => !old)} />
      <ConfirmDialog
        visible={asking}
        title={say('از گروه بیرون می\u200cروی؟', 'Leave the group?')}
        message={say('هر وقت بخواهی می\u200cتوانی برگردی.', 'You can come back at any time.')}
        confirmLabel={say('بیرون می\u200cروم', 'Leave')}
        onConfirm={() => setAsking(false)}
        onCancel={() => setAsking(false)}
      />
      <FormDialog
        visible={form}
        title={say('گروه تازه', 'New group')}
        error={error}
        submitLabel={say('ساختن', 'Create')}
        submitting={submitting}
        canSubmit={name.trim() !== ''}
        onSubmit={submit}
        onClose={() => setForm(false)}
      >
        <FormField
          autoFocus
          testID="form-name"
          label={say('نام', 'Name')}
          placeholder={say('مثلاً دوستان دبیرستان', 'Old friends, for instance')}
          value={name}
          onChangeText={setName}
        />
        <FormField
          multiline
          label={say('دربارهٔ گروه', 'About')}
          placeholder={say('چند کلمه', 'A few words')}
          value={about}
          onChangeText={setAbout}
        />
      </FormDialog>
    </Section>
  )
}
