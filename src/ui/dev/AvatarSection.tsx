import { StyleSheet, Text, View } from 'react-native'
import { Avatar, SavedAvatar } from '@/ui/Avatar'
import { colors, fonts } from '@/ui/theme'
import { say, Section } from './DevParts'

const SIZES = ['xs', 'sm', 'md', 'lg', 'xl'] as const

/** Answers to no request, so that the placeholder shows. */
const BROKEN = 'http://127.0.0.1:9/none.png'

export function AvatarSection() {
  const people = say(
    'سارا رضایی,امیر,مهسا کریمی,Kian,نگار,پویا شریفی,Lena Roth,رها,آرش,هما',
    'Sara Reza,Amir,Mahsa Karimi,Kian,Negar,Pouya Sharifi,Lena Roth,Raha,Arash,Homa',
  ).split(',')
  return (
    <Section title={say('تصویر آدم\u200cها', 'Avatars')}>
      {people.map((name, id) => (
        <Avatar key={name} name={name} id={id} />
      ))}
      <View style={styles.row}>
        {SIZES.map((size, id) => (
          <Avatar key={size} name={people[id]} id={id + 2} size={size} online dotBorder={colors.bgPrimary} />
        ))}
        <SavedAvatar size="lg" />
      </View>
      <View style={styles.row}>
        <Avatar name={people[0]} id={1} size="lg" online status="busy" dotBorder={colors.bgPrimary} />
        <Avatar name={people[1]} id={2} size="lg" online={false} dotBorder={colors.bgPrimary} />
        <Avatar name="kian" id={3} size="lg" oneLetter />
        <Avatar name="" id={4} size="lg" />
        <Avatar name={people[4]} id={5} size="lg" uri={BROKEN} />
        <Text style={styles.note}>{say('تصویرش باز نشد', 'Picture failed')}</Text>
      </View>
    </Section>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 12, width: '100%' },
  note: { color: colors.textMuted, fontFamily: fonts.regular, fontSize: 12 },
})
