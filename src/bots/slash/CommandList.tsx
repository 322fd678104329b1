import { useEffect, useMemo, useRef, useState } from 'react'
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native'
import { useStore } from 'zustand'
import type { ChannelApp } from '@/core/protocol'
import { langDir } from '@/i18n/direction'
import { t, type TextKey } from '@/i18n/text'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { Icon } from '@/ui/Icon'
import { IconButton } from '@/ui/IconButton'
import type { IconName } from '@/ui/iconPaths'
import { useLatest } from '@/ui/motion/usePresence'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'
import { useBackWhile } from '@/ui/useBackWhile'
import type { ServerBot } from '../botRecords'
import { loadChannelCommands, loadServerBots, useBots } from '../botsStore'
import { PaletteFrame } from './PaletteFrame'
import type { SlashController } from './slashController'
import { SLASH_ROW_HEIGHT, SlashRow } from './SlashRow'
import { type SlashItem, slashItems } from './slashRules'
import { useSuggestions } from './useSuggestions'

const NO_BOTS: ServerBot[] = []
const NO_APPS: ChannelApp[] = []

function headOf(items: readonly SlashItem[]): { icon: IconName; title: TextKey } {
  if (items.every(({ kind }) => kind === 'choice')) return { icon: 'search', title: 'music.suggestions' }
  if (items.every(({ kind }) => kind === 'app' || kind === 'appform')) {
    return { icon: 'terminal', title: 'apps.commands' }
  }
  return { icon: 'music', title: 'music.commands' }
}

function keyOf(item: SlashItem, place: number): string {
  // Two songs may have one title.
  if (item.kind === 'choice') return `choice:${place}`
  const owner = 'bot' in item ? item.bot.key : item.app.id
  return `${item.kind}:${owner}:${item.cmd.name}`
}

/** The lists of the channel, asked for as long as a "/" stands in the composer. */
function useOffers({ serverId, channelId }: SlashController, wanted: boolean) {
  const rev = useBots((state) => state.rev)
  useEffect(() => {
    if (!wanted) return
    void loadServerBots(serverId)
    void loadChannelCommands(channelId, serverId)
  }, [wanted, rev, serverId, channelId])
  const music = useBots((state) => state.serverBots[serverId] ?? NO_BOTS)
  const apps = useBots((state) => state.channelApps[channelId] ?? NO_APPS)
  return { music, apps }
}

export function CommandList({ slash }: { slash: SlashController }) {
  // Whoever writes a message draws nothing here.
  const text = useStore(slash.store, (state) => (state.text.startsWith('/') ? state.text : ''))
  const chosen = useStore(slash.store, (state) => state.chosen)
  const dismissed = useStore(slash.store, (state) => state.dismissed)
  const { music, apps } = useOffers(slash, text !== '')
  const shown = dismissed || text.includes('\n') ? '' : text
  const choices = useSuggestions(slash.channelId, shown, music)
  const items = useMemo(
    () => slashItems(shown, { music, apps, chosen }, choices),
    [shown, music, apps, chosen, choices],
  )
  useBackWhile(items.length > 0, slash.dismiss)
  if (items.length === 0) return null
  return <OpenList slash={slash} text={text} items={items} />
}

interface OpenListProps {
  slash: SlashController
  text: string
  items: SlashItem[]
}

function OpenList({ slash, text, items }: OpenListProps) {
  const window = useWindowDimensions()
  const maxHeight = Math.min(280, Math.round(window.height * 0.34))
  const scroller = useRef<ScrollView>(null)
  // Enter completes what would go out as a message; a whole command is for it to send.
  const first = slash.planOf(text).kind === 'message' ? 0 : -1
  const [marked, setMarked] = useState({ items, index: first })
  const index = marked.items === items ? marked.index : first

  const mark = (next: number) => {
    setMarked({ items, index: next })
    const y = (next + 1) * SLASH_ROW_HEIGHT - maxHeight
    scroller.current?.scrollTo({ y: Math.max(0, y), animated: false })
  }
  const takeKey = useLatest((key: string) => {
    const item = items[key === 'Tab' ? Math.max(0, index) : index]
    if (key === 'ArrowDown') mark((index + 1) % items.length)
    else if (key === 'ArrowUp') mark((index <= 0 ? items.length : index) - 1)
    else if (item && (key === 'Enter' || key === 'Tab')) slash.complete(item)
    else return false
    return true
  })
  useEffect(() => {
    slash.bindKeys(takeKey)
    return () => slash.bindKeys(null)
  }, [slash, takeKey])

  const { icon, title } = headOf(items)
  return (
    <PaletteFrame testID="slash-palette">
      <View style={styles.head}>
        <Icon name={icon} size={14} color={colors.textMuted} />
        <Text numberOfLines={1} style={[styles.title, textAt('left', langDir())]}>
          {t(title)}
        </Text>
        <IconButton
          icon="close"
          label={t('common.close')}
          size={15}
          color={colors.textMuted}
          onPress={slash.dismiss}
        />
      </View>
      <ScrollView ref={scroller} keyboardShouldPersistTaps="always" style={{ maxHeight, flexShrink: 1 }}>
        {items.map((item, at) => (
          <SlashRow
            key={keyOf(item, at)}
            item={item}
            marked={at === index && !softKeyboard.isUsed()}
            onPick={slash.complete}
          />
        ))}
      </ScrollView>
    </PaletteFrame>
  )
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 6, height: 34, paddingHorizontal: 12 },
  title: { ...textStyles.hint, fontFamily: fonts.medium, flex: 1, color: colors.textMuted },
})
