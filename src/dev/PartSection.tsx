import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { BusyButton } from '@/ui/BusyButton'
import { ErrorBox } from '@/ui/ErrorBox'
import { FormField } from '@/ui/fields/FormField'
import { SearchField } from '@/ui/fields/SearchField'
import { Slider } from '@/ui/fields/Slider'
import { IconButton } from '@/ui/IconButton'
import { LoadFailed } from '@/ui/LoadFailed'
import { EmptyText } from '@/ui/text/EmptyText'
import { ErrorLine } from '@/ui/text/ErrorLine'
import { SectionTitle } from '@/ui/text/SectionTitle'
import { toast } from '@/ui/toast/toast'
import { DevButton, say, Section } from './DevParts'

/** The small parts that forms and lists are made of. */
export function PartSection() {
  const [busy, setBusy] = useState(false)
  const [typed, setTyped] = useState('')
  const [volume, setVolume] = useState(60)
  const press = () => toast(say('فشرده شد', 'Pressed'))
  const wrong = say('این شماره درست نیست', 'This number is not right')

  return (
    <Section title={say('دکمه\u200cها، فیلدها و پیام\u200cها', 'Buttons, fields and notes')}>
      <DevButton testID="parts-busy" label={say('مشغول', 'Busy')} onPress={() => setBusy((old) => !old)} />
      <BusyButton label={say('ذخیره', 'Save')} busy={busy} onPress={press} />
      <BusyButton look="quiet" label={say('بعداً', 'Later')} busy={busy} onPress={press} />
      <BusyButton look="danger" label={say('حذف', 'Delete')} busy={busy} onPress={press} />
      <BusyButton disabled label={say('بسته', 'Closed')} onPress={press} />
      <IconButton icon="edit" label={say('ویرایش', 'Edit')} onPress={press} />
      <View style={styles.column}>
        <View style={styles.row}>
          <SearchField value={typed} onChangeText={setTyped} placeholder={say('جستجو', 'Search')} />
        </View>
        <FormField
          label={say('نام', 'Name')}
          placeholder={say('نام تو', 'Your name')}
          value={typed}
          onChangeText={setTyped}
        />
        <Slider
          value={volume}
          min={0}
          max={100}
          onChange={setVolume}
          format={String}
          accessibilityLabel={say('بلندی', 'Volume')}
        />
        <ErrorLine text={wrong} />
        <ErrorBox text={wrong} />
        <SectionTitle text={say('دوستان', 'Friends')} />
        <EmptyText>{say('هنوز کسی اینجا نیست', 'Nobody is here yet')}</EmptyText>
        <LoadFailed text={say('بارگیری نشد', 'It did not load')} onRetry={press} />
      </View>
    </Section>
  )
}

const styles = StyleSheet.create({
  column: { width: '100%', gap: 10 },
  row: { flexDirection: 'row' },
})
