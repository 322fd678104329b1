import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { Avatar, SavedAvatar } from '@/avatars/Avatar'
import { colors } from '@/ui/theme'
import { DevButton, say, Section } from './DevParts'

const SIZES = ['xs', 'sm', 'md', 'lg', 'xl'] as const

/** The browser tests answer for these; without an answer the placeholder shows. */
const PICTURES = ['/uploads/ui-kit-1.png', '/uploads/ui-kit-2.png']

export function AvatarSection() {
  const [picture, setPicture] = useState(0)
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
        <View testID="avatar-picture">
          <Avatar name={people[4]} id={5} size="lg" uri={PICTURES[picture]} />
        </View>
        <DevButton
          testID="avatar-next"
          label={say('تصویر دیگر', 'Next picture')}
          onPress={() => setPicture((shown) => (shown + 1) % PICTURES.length)}
        />
      </View>
    </Section>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 12, width: '100%' },
})
