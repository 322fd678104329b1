import { useEffect, useMemo, useRef, useState } from 'react'
import { FlatList, StyleSheet, useWindowDimensions, View } from 'react-native'
import { useStore } from 'zustand'
import type { ChannelApp } from '@/core/protocol'
import { langDir } from '@/i18n/direction'
import { t, type TextKey } from '@/i18n/text'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { Icon } from '@/ui/Icon'
import { IconButton } from '@/ui/IconButton'
import type { IconName } from '@/ui/iconPaths'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'
import { useBackWhile } from '@/ui/useBackWhile'
import { useLatest } from '@/ui/useLatest'
import type { ServerBot } from '../botRecords'
import { loadChannelCommands, loadServerBots, useBots } from '../botsStore'
import { PaletteFrame } from './PaletteFrame'
import type { SlashController } from './slashController'
import { SLASH_ROW_HEIGHT, SlashRow } from './SlashRow'
import { commandRows, type Offers, type SlashItem, slashItems } from './slashRules'
import { useSuggestions } from './useSuggestions'

const NO_BOTS: ServerBot[] = []
const NO_APPS: ChannelApp[] = []

const rowPlace = (_: unknown, index: number) => ({
  length: SLASH_ROW_HEIGHT,
  offset: SLASH_ROW_HEIGHT * index,
  index,
})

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

/** What the channel offers; the lists are asked for as long as a "/" stands in the composer. */
function useOffers({ serverId, channelId, store }: SlashController, wanted: boolean): Offers {
  const rev = useBots((state) => state.rev)
  useEffect(() => {
    if (!wanted) return
    void loadServerBots(serverId)
    void loadChannelCommands(channelId, serverId)
  }, [wanted, rev, serverId, channelId])
  const music = useBots((state) => state.serverBots[serverId] ?? NO_BOTS)
  const apps = useBots((state) => state.channelApps[channelId] ?? NO_APPS)
  const picked = useStore(store, (state) => state.picked)
  return useMemo(() => ({ music, apps, picked }), [music, apps, picked])
}

export function CommandList({ slash }: { slash: SlashController }) {
  // Whoever writes a message draws nothing here.
  const text = useStore(slash.store, (state) => (state.text.startsWith('/') ? state.text : ''))
  const dismissed = useStore(slash.store, (state) => state.dismissed)
  const offers = useOffers(slash, text !== '')
  const { music, apps } = offers
  const rows = useMemo(() => commandRows(music, apps), [music, apps])
  const shown = dismissed || text.includes('\n') ? '' : text
  const choices = useSuggestions(slash.channelId, shown, offers)
  const items = useMemo(() => slashItems(shown, offers, rows, choices), [shown, offers, rows, choices])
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
  const list = useRef<FlatList<SlashItem>>(null)
  // Enter completes what would go out as a message; a whole command is for it to send.
  const first = slash.planOf(text).kind === 'message' ? 0 : -1
  const [marked, setMarked] = useState({ items, index: first })
  const index = marked.items === items ? marked.index : first

  const mark = (next: number) => {
    setMarked({ items, index: next })
    const offset = Math.max(0, (next + 1) * SLASH_ROW_HEIGHT - maxHeight)
    list.current?.scrollToOffset({ offset, animated: false })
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
        <OneLine style={[styles.title, textAt('left', langDir())]}>{t(title)}</OneLine>
        <IconButton
          icon="close"
          label={t('common.close')}
          size={15}
          color={colors.textMuted}
          onPress={slash.dismiss}
        />
      </View>
      <FlatList
        ref={list}
        data={items}
        renderItem={({ item, index: at }) => (
          <SlashRow item={item} marked={at === index && !softKeyboard.isUsed()} onPick={slash.complete} />
        )}
        keyExtractor={keyOf}
        getItemLayout={rowPlace}
        initialNumToRender={8}
        windowSize={5}
        keyboardShouldPersistTaps="always"
        style={{ maxHeight, flexShrink: 1 }}
      />
    </PaletteFrame>
  )
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 6, height: 34, paddingHorizontal: 12 },
  title: { ...textStyles.hint, fontFamily: fonts.medium, flex: 1, color: colors.textMuted },
})
