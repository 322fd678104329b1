import { useState } from 'react'
import { ScrollView, StyleSheet } from 'react-native'
import { localDigits } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { ConfirmDialog } from '@/ui/layers/ConfirmDialog'
import { Sheet, SheetItem, SheetPages } from '@/ui/layers/Sheet'
import { colors } from '@/ui/theme'
import { toast } from '@/ui/toast/toast'
import { DevButton, say, Section } from './DevParts'

type Page = 'main' | 'mute'

export function SheetSection() {
  const [open, setOpen] = useState(false)
  const [second, setSecond] = useState(false)
  const [asking, setAsking] = useState(false)
  const [stubborn, setStubborn] = useState(false)
  const [long, setLong] = useState(false)
  const [page, setPage] = useState<Page>('main')
  const [closed, setClosed] = useState(0)

  // Pressed again below the open sheet, by a test, it is the owner who hides it.
  const toggle = () => {
    setPage('main')
    setOpen((old) => !old)
  }
  /** The owner hides the sheet under the finger, as an incoming call does. */
  const showForMoment = () => {
    setOpen(true)
    setTimeout(() => setOpen(false), 1500)
  }
  const icon = (name: Parameters<typeof Icon>[0]['name'], color: string = colors.textSecondary) => (
    <Icon name={name} size={22} color={color} />
  )

  return (
    <Section
      title={say(`برگه\u200cها (بسته\u200cشده: ${localDigits(closed)})`, `Sheets (closed: ${closed})`)}
    >
      <DevButton testID="sheet-open" label={say('برگه', 'Sheet')} onPress={toggle} />
      <DevButton
        testID="sheet-brief"
        label={say('پنهان پس از ۱٫۵ ثانیه', 'Hidden after 1.5 s')}
        onPress={showForMoment}
      />
      <DevButton
        testID="sheet-stubborn"
        label={say('صاحب بی\u200cاعتنا', 'Owner that ignores')}
        onPress={() => setStubborn(true)}
      />
      <DevButton
        testID="sheet-second"
        label={say('برگهٔ دوم', 'Second sheet')}
        onPress={() => setSecond((old) => !old)}
      />
      <DevButton testID="sheet-long" label={say('برگهٔ بلند', 'Long sheet')} onPress={() => setLong(true)} />
      <Sheet visible={long} dragToClose={false} onClose={() => setLong(false)}>
        <ScrollView testID="sheet-scroll" style={styles.long}>
          {Array.from({ length: 30 }, (_, index) => (
            <SheetItem key={index} label={localDigits(index + 1)} onPress={() => setLong(false)} />
          ))}
        </ScrollView>
      </Sheet>
      <Sheet visible={open} onClose={() => setOpen(false)} onClosed={() => setClosed((count) => count + 1)}>
        <SheetPages pageKey={page} direction={page === 'main' ? 'back' : 'forward'}>
          {page === 'main' ? (
            <>
              <SheetItem
                icon={icon('pin')}
                label={say('سنجاق کردن گفتگو', 'Pin chat')}
                onPress={() => setOpen(false)}
              />
              <SheetItem
                icon={icon('bell-off')}
                label={say('بی\u200cصدا کردن', 'Mute')}
                trailing={icon('chevron-right', colors.textMuted)}
                onPress={() => setPage('mute')}
              />
              <SheetItem
                icon={icon('sparkles')}
                label={say('نمایش پیام کوتاه', 'Show a toast')}
                onPress={() =>
                  toast(say('پیام روی برگه خوانده می\u200cشود', 'A toast reads well above a sheet'), '✨')
                }
              />
              <SheetItem
                icon={icon('plus')}
                label={say('برگهٔ دوم', 'Second sheet')}
                onPress={() => setSecond(true)}
              />
              <SheetItem
                danger
                icon={icon('trash', colors.danger)}
                label={say('حذف گفتگو', 'Delete chat')}
                onPress={() => setAsking(true)}
              />
            </>
          ) : (
            <>
              <SheetItem icon={icon('back')} label={say('بازگشت', 'Back')} onPress={() => setPage('main')} />
              <SheetItem
                selected
                label={say('برای یک ساعت', 'For one hour')}
                trailing={icon('check', colors.accent)}
                onPress={() => setOpen(false)}
              />
            </>
          )}
        </SheetPages>
      </Sheet>
      <Sheet visible={second} onClose={() => setSecond(false)}>
        <SheetItem
          label={say('هر دو را ببند', 'Close both')}
          onPress={() => (setSecond(false), setOpen(false))}
        />
        <SheetItem label={say('فقط زیری را ببند', 'Close the one below')} onPress={() => setOpen(false)} />
      </Sheet>
      <Sheet visible={stubborn} onClose={() => {}}>
        <SheetItem label={say('حالا ببند', 'Close now')} onPress={() => setStubborn(false)} />
      </Sheet>
      <ConfirmDialog
        visible={asking}
        danger
        title={say('گفتگو حذف شود؟', 'Delete this chat?')}
        message={say(
          'پیام\u200cهای این گفتگو برای همیشه پاک می\u200cشوند.',
          'The messages of this chat will be gone for good.',
        )}
        confirmLabel={say('حذف', 'Delete')}
        onConfirm={() => {
          setAsking(false)
          setOpen(false)
        }}
        onCancel={() => setAsking(false)}
      />
    </Section>
  )
}

const styles = StyleSheet.create({ long: { maxHeight: 420 } })
