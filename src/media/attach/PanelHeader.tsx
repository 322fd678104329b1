import { Pressable, StyleSheet, View } from 'react-native'
import { detectDirection, dirStyle } from '@/i18n/direction'
import { t, tp } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { IconButton } from '@/ui/IconButton'
import { Grip } from '@/ui/layers/sheetParts'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'
import { HEADER_H } from './attachRules'

interface PanelHeaderProps {
  title: string
  /** Whether there are folders to choose from. */
  hasAlbums: boolean
  albumsShown: boolean
  count: number
  onAlbums: () => void
  onClose: () => void
}

export function PanelHeader(props: PanelHeaderProps) {
  const { title, hasAlbums, albumsShown, count, onAlbums, onClose } = props
  return (
    <View style={styles.header}>
      <Grip />
      <View style={styles.row}>
        <IconButton
          icon="close"
          label={t('common.close')}
          size={20}
          color={colors.textSecondary}
          onPress={onClose}
          style={styles.close}
        />
        <Pressable
          disabled={!hasAlbums}
          onPress={onAlbums}
          accessibilityRole="button"
          accessibilityLabel={t('gallery.albums')}
          aria-expanded={albumsShown}
          style={styles.title}
        >
          <OneLine style={[styles.titleText, dirStyle(detectDirection(title))]}>{title}</OneLine>
          {hasAlbums && (
            <Icon name={albumsShown ? 'chevron-up' : 'chevron-down'} size={16} color={colors.textSecondary} />
          )}
        </Pressable>
        {count > 0 && <AppText style={styles.count}>{tp('gallery.selected', count)}</AppText>}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  header: { height: HEADER_H, paddingTop: 7 },
  row: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 6, paddingHorizontal: 10 },
  close: { width: 36, height: 36 },
  title: { flex: 1, height: 40, flexDirection: 'row', alignItems: 'center', gap: 4 },
  titleText: { ...textStyles.heading, flexShrink: 1, color: colors.textHeading },
  count: { ...textStyles.note, fontFamily: fonts.medium, paddingHorizontal: 6, color: colors.accent },
})
