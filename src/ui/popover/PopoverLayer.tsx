import { useCallback, useMemo, useRef, useState } from 'react'
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native'
import Animated from 'react-native-reanimated'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { useKeyboardInset } from '@/platform/keyboard/keyboardInset'
import { Dim } from '@/ui/layers/Dim'
import type { OverlayControl } from '@/ui/layers/overlay'
import { PageSwitch } from '@/ui/layers/PageSwitch'
import { dimAmount } from '@/ui/motion/motionRules'
import { MotionScope } from '@/ui/motion/Moving'
import type { Size } from '@/ui/size'
import { colors, shadows } from '@/ui/theme'
import { useMeasured } from '@/ui/useMeasured'
import { useMenuKeys } from './menuKeys'
import { usePopoverMotion } from './popoverMotion'
import { placePopover, type PopoverPlacement } from './popoverPlacement'
import { BackRow, isLongMenu, LongMenuRows, MenuRows } from './PopoverRows'
import type { PopoverControl, PopoverItem, PopoverOptions, PopoverPage } from './popoverTypes'

const WIDTH = 230
const PADDING = 6
/** The card's inner space and border, above and below its content. */
const FRAME = 2 * (PADDING + 1)

/** A menu's measured parts, and its place once they are all known. A long one does not grow with its rows. */
function usePlacement(options: PopoverOptions, width: number, isLong: boolean) {
  const window = useWindowDimensions()
  const insets = useSafeAreaInsets()
  const keyboard = useKeyboardInset()
  const [measured, setContent] = useState<number | null>(null)
  const content = isLong ? Math.round(window.height / 2) : measured
  const [header, setHeader] = useState<Size | null>(null)
  const first = useRef<PopoverPlacement | null>(null)

  const contentProps = useMeasured(({ height }) => setContent(Math.ceil(height)))
  const headerProps = useMeasured((size) => {
    const width = Math.ceil(size.width)
    const height = Math.ceil(size.height)
    setHeader((old) => (old?.width === width && old.height === height ? old : { width, height }))
  })

  const known = content !== null && (!options.header || header !== null)
  const placement = known
    ? placePopover({
        anchor: options.anchor,
        menu: { width, height: content + FRAME },
        header: options.header ? header : null,
        screen: window,
        insets: { ...insets, bottom: insets.bottom + keyboard },
        prefer: options.prefer,
        side: options.side,
        keep: first.current,
      })
    : null
  first.current ??= placement
  return { placement, contentProps, headerProps }
}

/** The opened pages over the first one. */
function usePages() {
  const [{ pages, direction }, setState] = useState<{ pages: PopoverPage[]; direction: 'forward' | 'back' }>({
    pages: [],
    direction: 'forward',
  })
  const push = useCallback(
    (page: PopoverPage) => setState((old) => ({ pages: [...old.pages, page], direction: 'forward' })),
    [],
  )
  const back = useCallback(
    () => setState((old) => ({ pages: old.pages.slice(0, -1), direction: 'back' })),
    [],
  )
  return { top: pages.at(-1), direction, push, back }
}

/** An open menu: a dim layer, the card with its pages and the block above it. */
export function PopoverLayer({ overlay, options }: { overlay: OverlayControl; options: PopoverOptions }) {
  const { closing, close, remove } = overlay
  const window = useWindowDimensions()
  const width = Math.min((options.width ?? WIDTH) * Math.max(1, window.fontScale), window.width - 16)
  const { top: openedPage, direction, push, back } = usePages()
  const page = openedPage ?? { key: 'root', items: options.items, render: options.render }
  const isLong = !openedPage && isLongMenu(page.items)
  const { placement, contentProps, headerProps } = usePlacement(options, width, isLong)

  const menu = useRef<View>(null)
  useMenuKeys(menu, !closing, page.key)

  const { progress, clock, layerStyle, cardStyle } = usePopoverMotion(placement, {
    closing,
    rows: page.items?.length ?? 1,
    onGone: remove,
  })

  const control: PopoverControl = useMemo(
    () => ({ close, push, back, progress }),
    [close, push, back, progress],
  )
  const pick = (item: PopoverItem) => {
    if (item.submenu) return push(item.submenu)
    if (!item.keepOpen) close()
    item.onPress?.()
  }

  const header = typeof options.header === 'function' ? options.header(control) : options.header
  const origin = placement ? `${placement.pivotX}px ${placement.pivotY}px` : undefined
  return (
    <>
      <Dim
        visible={!closing}
        amount={options.dim === false ? 0 : (options.dim ?? dimAmount.menu)}
        onPress={close}
      />
      <MotionScope>
        <Animated.View
          ref={menu}
          style={[StyleSheet.absoluteFill, { transformOrigin: origin }, layerStyle]}
          pointerEvents={placement ? 'box-none' : 'none'}
        >
          {header ? (
            <View
              {...headerProps}
              style={[styles.header, { left: placement?.headerLeft ?? 0, top: placement?.headerTop ?? 0 }]}
            >
              {header}
            </View>
          ) : null}
          <Animated.View
            role="menu"
            aria-label={options.accessibilityLabel}
            style={[styles.card, { left: placement?.left ?? 0, width }, cardStyle]}
          >
            {isLong ? (
              <LongMenuRows items={page.items ?? []} clock={clock} onPick={pick} />
            ) : (
              <ScrollView
                bounces={false}
                overScrollMode="never"
                showsVerticalScrollIndicator={false}
                keyboardShouldPersistTaps="handled"
                scrollEnabled={Boolean(placement?.maxHeight)}
              >
                <View {...contentProps}>
                  <PageSwitch pageKey={page.key} direction={direction}>
                    {page.render ? (
                      page.render(control)
                    ) : (
                      <>
                        {openedPage && <BackRow title={openedPage.title} onPress={back} />}
                        <MenuRows items={page.items ?? []} clock={clock} onPick={pick} />
                      </>
                    )}
                  </PageSwitch>
                </View>
              </ScrollView>
            )}
          </Animated.View>
        </Animated.View>
      </MotionScope>
    </>
  )
}

const styles = StyleSheet.create({
  header: { position: 'absolute' },
  card: {
    position: 'absolute',
    padding: PADDING,
    overflow: 'hidden',
    borderRadius: 14,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.bgSecondary,
    boxShadow: shadows.menu,
  },
})
