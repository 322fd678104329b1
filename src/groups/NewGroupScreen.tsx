import { useState } from 'react'
import { StyleSheet, TextInput, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { dirStyle, fieldDir } from '@/i18n/direction'
import { t, tp } from '@/i18n/text'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { FloatingButton } from '@/ui/FloatingButton'
import { Icon } from '@/ui/Icon'
import { PageHeader } from '@/ui/PageHeader'
import { colors, fonts, textStyles } from '@/ui/theme'
import { useGroupCreation } from './useGroupCreation'
import { usePicks } from './usePicks'
import { UserPicker } from './UserPicker'

const NAME_MAX = 60

export function NewGroupScreen() {
  const insets = useSafeAreaInsets()
  const [name, setName] = useState('')
  const picks = usePicks()
  const { busy, create } = useGroupCreation(name, picks.ids)
  const count = picks.ids.length
  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <PageHeader title={t('chats.newGroup')} />
      <View style={styles.name}>
        <View style={styles.sign}>
          <Icon name="users" size={24} color={colors.accent} />
        </View>
        <TextInput
          value={name}
          onChangeText={setName}
          placeholder={t('group.namePh')}
          accessibilityLabel={t('group.namePh')}
          placeholderTextColor={colors.textMuted}
          cursorColor={colors.accent}
          maxLength={NAME_MAX}
          autoFocus={!softKeyboard.isUsed()}
          blurOnSubmit={softKeyboard.isUsed()}
          style={[styles.field, dirStyle(fieldDir(name))]}
        />
      </View>
      <UserPicker selected={picks.ids} onToggle={picks.toggle} />
      <FloatingButton
        label={count > 0 ? tp('group.createWith', count) : t('group.create')}
        busy={busy}
        onPress={create}
        style={(busy || !name.trim()) && styles.unready}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  name: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 14, paddingBottom: 12 },
  sign: {
    width: 52,
    height: 52,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 26,
    backgroundColor: colors.accentSoft,
  },
  field: {
    ...textStyles.field,
    fontFamily: fonts.medium,
    fontSize: textStyles.heading.fontSize,
    flex: 1,
    minWidth: 0,
    height: 48,
    paddingVertical: 0,
    borderBottomWidth: 1,
    borderBottomColor: colors.border,
    color: colors.textHeading,
  },
  unready: { opacity: 0.6 },
})
