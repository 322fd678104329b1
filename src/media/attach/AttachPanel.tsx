import { type ReactElement, useEffect, useRef, useState } from 'react'
import { Pressable, StyleSheet, useWindowDimensions, View } from 'react-native'
import { GestureDetector } from 'react-native-gesture-handler'
import Animated from 'react-native-reanimated'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { useStore } from 'zustand'
import { t } from '@/i18n/text'
import { MAX_PICK } from '@/media/files/galleryRules'
import type { PickedMedia } from '@/media/files/pickers'
import { foreground } from '@/platform/device/foreground'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { TavikGallery } from '@/platform/media/tavikGallery'
import type { GalleryItem } from '@/platform/types'
import { haptic } from '@/ui/haptics'
import { type OverlayControl, type OverlayHandle, showOverlay } from '@/ui/layers/overlay'
import { CARD_MAX_WIDTH, cardLook } from '@/ui/layers/sheetParts'
import { measureAnchor } from '@/ui/popover/anchor'
import { menuIcon } from '@/ui/popover/menuIcon'
import { openPopover } from '@/ui/popover/Popover'
import { SlowSpinner } from '@/ui/SlowSpinner'
import { AppText } from '@/ui/text/AppText'
import { colors, textStyles, washes } from '@/ui/theme'
import { toast } from '@/ui/toast/toast'
import { useLatest } from '@/ui/useLatest'
import { AlbumList } from './AlbumList'
import { BELOW_EDGE } from './attachRules'
import { GalleryAccessCard } from './GalleryAccessCard'
import { createGalleryBrowser, type GalleryState, isGranted } from './galleryBrowser'
import { GalleryGrid } from './GalleryGrid'
import { ActionBar, type BarActionName, CaptionBar } from './PanelBar'
import { PanelHeader } from './PanelHeader'
import { usePanelMotion } from './panelMotion'

/** What the screen does with a choice. The panel has closed itself before any of them is called. */
export interface AttachActions {
  /** In the order of choosing; the caption as typed. */
  onSend: (items: PickedMedia[], caption: string) => void
  onCamera: (kind: PickedMedia['kind']) => void
  onSystemPicker: () => void
  onFile: () => void
}

const EXIT_MS = 800
const FIRST_BAR_HEIGHT = 76

/** Shows the phone's gallery over the screen, to which it belongs. */
export function openAttachPanel(actions: AttachActions): OverlayHandle {
  softKeyboard.hide()
  return showOverlay((control) => <AttachPanel actions={actions} control={control} />, {
    exitMs: EXIT_MS,
    covers: true,
    keepOnRouteChange: true,
  })
}

function tellFull(): void {
  haptic('warning')
  toast(t('gallery.max', { n: MAX_PICK }), 'ℹ️')
}

function titleOf({ access, albumId, albums }: GalleryState): string {
  if (!isGranted(access)) return t('gallery.title')
  if (albumId === null) return t('gallery.allMedia')
  return albums?.find(({ id }) => id === albumId)?.name || t('gallery.title')
}

/** Whether the camera is to take a picture or a video. */
async function askForKind(bar: View | null, onPick: (kind: PickedMedia['kind']) => void): Promise<void> {
  const anchor = await measureAnchor(bar)
  if (!anchor) return
  openPopover({
    anchor,
    side: 'left',
    prefer: 'above',
    accessibilityLabel: t('gallery.camera'),
    items: [
      { label: t('chat.photo'), icon: menuIcon('camera'), onPress: () => onPick('image') },
      { label: t('chat.video'), icon: menuIcon('video'), onPress: () => onPick('video') },
    ],
  })
}

function AttachPanel({ actions, control }: { actions: AttachActions; control: OverlayControl }) {
  const { closing, close, remove } = control
  const window = useWindowDimensions()
  const insets = useSafeAreaInsets()
  const width = Math.min(window.width, CARD_MAX_WIDTH)
  const height = Math.max(1, window.height - insets.top)

  const [gallery] = useState(() => createGalleryBrowser(TavikGallery, tellFull))
  const state = useStore(gallery)
  const { access, items, albumId, albums, selected } = state
  const [albumsShown, setAlbumsShown] = useState(false)
  const [caption, setCaption] = useState('')
  const [barHeight, setBarHeight] = useState(FIRST_BAR_HEIGHT)

  const motion = usePanelMotion({
    height,
    bottomInset: insets.bottom,
    closing,
    albumsShown,
    onClose: close,
    onGone: remove,
  })
  const { rest, expanded, styles: moving } = motion

  useEffect(() => {
    void gallery.checkAccess()
    return foreground.listen((active) => active && void gallery.comeBack())
  }, [gallery])
  useEffect(() => {
    if (closing) softKeyboard.hide()
  }, [closing])

  const toggle = useLatest((item: GalleryItem) => {
    if (gallery.toggle(item)) haptic('select')
  })
  const ask = useLatest(() => void gallery.checkAccess(true))
  const openAlbums = () => {
    setAlbumsShown(!albumsShown)
    void gallery.loadAlbums()
  }
  const bar = useRef<View>(null)
  const takeNew = (kind: PickedMedia['kind']) => {
    close()
    actions.onCamera(kind)
  }
  const act = (name: BarActionName) => {
    if (name === 'camera') return void askForKind(bar.current, takeNew)
    close()
    if (name === 'file') actions.onFile()
    else actions.onSystemPicker()
  }
  const send = () => {
    const chosen = gallery.chosen()
    if (chosen.length === 0) return
    close()
    actions.onSend(chosen, caption)
  }

  const underBar = barHeight + 8 + (expanded ? 0 : rest)
  const isPartial = access?.state === 'partial'

  function content(): ReactElement {
    if (access && !isGranted(access)) {
      return <GalleryAccessCard access={access} onAllow={ask} onSystemPicker={() => act('systemPicker')} />
    }
    if (items.length > 0 || (isPartial && !state.loading)) {
      return (
        <GalleryGrid
          items={items}
          albumId={albumId}
          selected={selected}
          partial={isPartial}
          width={width}
          bottom={underBar}
          scrollEnabled={expanded}
          gesture={motion.lists}
          onScroll={motion.scroll}
          onToggle={toggle}
          onMore={ask}
          onEnd={gallery.loadMore}
        />
      )
    }
    if (!access || state.loading) return <SlowSpinner style={styles.waiting} />
    return (
      <AppText style={styles.nothing}>{t(state.failed ? 'gallery.loadFailed' : 'gallery.empty')}</AppText>
    )
  }

  return (
    <View style={StyleSheet.absoluteFill} accessibilityViewIsModal aria-modal>
      <Animated.View style={[StyleSheet.absoluteFill, styles.dim, moving.dim]} pointerEvents="none" />
      <Pressable
        style={styles.backdrop}
        onPress={close}
        accessibilityRole="button"
        accessibilityLabel={t('common.close')}
      />
      <GestureDetector gesture={motion.pan}>
        <Animated.View
          testID="attach-panel"
          style={[styles.panel, { top: insets.top, height: height + BELOW_EDGE, width }, moving.panel]}
        >
          <PanelHeader
            title={titleOf(state)}
            hasAlbums={isGranted(access)}
            albumsShown={albumsShown}
            count={selected.length}
            onAlbums={openAlbums}
            onClose={close}
          />
          <View style={styles.body}>
            {content()}
            {albumsShown && (
              <AlbumList
                albums={albums}
                chosen={albumId}
                newest={items[0]?.uri}
                bottom={underBar}
                onPick={(id) => {
                  setAlbumsShown(false)
                  gallery.openAlbum(id)
                }}
              />
            )}
          </View>
        </Animated.View>
      </GestureDetector>
      <Animated.View
        ref={bar}
        onLayout={({ nativeEvent: { layout } }) => setBarHeight(layout.height)}
        style={[styles.bar, { width, paddingBottom: insets.bottom + 8 }, moving.bar]}
      >
        {selected.length > 0 ? (
          <CaptionBar caption={caption} count={selected.length} onCaption={setCaption} onSend={send} />
        ) : (
          <ActionBar onPick={act} />
        )}
      </Animated.View>
    </View>
  )
}

const styles = StyleSheet.create({
  dim: { backgroundColor: washes.dim },
  backdrop: { ...StyleSheet.absoluteFill, cursor: 'auto', outlineOffset: -5 },
  panel: { ...cardLook, position: 'absolute', alignSelf: 'center' },
  body: { flex: 1 },
  waiting: { marginTop: 60 },
  nothing: { ...textStyles.body, marginTop: 60, color: colors.textSecondary, textAlign: 'center' },
  bar: {
    position: 'absolute',
    bottom: 0,
    alignSelf: 'center',
    paddingTop: 10,
    borderTopWidth: 1,
    borderColor: colors.borderSubtle,
    backgroundColor: colors.bgSecondary,
  },
})
