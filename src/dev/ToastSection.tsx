import { useState } from 'react'
import { Sheet, SheetItem } from '@/ui/layers/Sheet'
import { comingSoon, toast } from '@/ui/toast/toast'
import { DevButton, say, Section } from './DevParts'

export function ToastSection() {
  const [sheet, setSheet] = useState(false)
  const saved = () => toast(say('ذخیره شد', 'Saved'), '✅')
  return (
    <Section title={say('پیام\u200cهای گذرا', 'Toasts')}>
      <DevButton testID="toast-short" label={say('کوتاه', 'Short')} onPress={saved} />
      <DevButton
        testID="toast-long"
        label={say('بلند', 'Long')}
        onPress={() =>
          toast(
            say(
              'پیام فرستاده نشد، چون این نفر فعلاً فقط از دوستانش پیام می\u200cگیرد. وقتی دوست شدید، دوباره بفرست.',
              'Your message was not sent: this person takes messages from friends only. Try again once you are friends.',
            ),
            '🔒',
            6000,
          )
        }
      />
      <DevButton testID="toast-soon" label={say('به\u200cزودی', 'Coming soon')} onPress={comingSoon} />
      <DevButton
        testID="toast-in-sheet"
        label={say('در برگه', 'In a sheet')}
        onPress={() => setSheet(true)}
      />
      <Sheet visible={sheet} onClose={() => setSheet(false)}>
        <SheetItem label={say('نشان بده', 'Show it')} onPress={saved} />
        <SheetItem label={say('بستن', 'Close')} onPress={() => setSheet(false)} />
      </Sheet>
    </Section>
  )
}
