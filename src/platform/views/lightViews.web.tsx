import type { ReactNode, Ref } from 'react'
import { StyleSheet, type TextProps, type View, type ViewProps } from 'react-native'
import { unstable_createElement as createElement } from 'react-native-web'

// The usual elements each carry a dozen hooks for layout events, responders and measuring.

export function LightView({ style, ...rest }: ViewProps & { ref?: Ref<View>; children?: ReactNode }) {
  return createElement('div', { ...rest, style: [styles.view, style] })
}

export function LightText({ style, ...rest }: TextProps & { children?: ReactNode }) {
  return createElement('div', { ...rest, style: [styles.text, style] })
}

export const LineRoom = ({ width }: { width: number }) => (
  <span style={{ display: 'inline-block', width, height: 1 }} />
)

const reset = { boxSizing: 'border-box', margin: 0, position: 'relative' }

const styles = StyleSheet.create({
  view: {
    ...reset,
    display: 'flex',
    flexDirection: 'column',
    flexShrink: 0,
    alignItems: 'stretch',
    minWidth: 0,
    minHeight: 0,
    borderWidth: 0,
    borderStyle: 'solid',
    padding: 0,
    zIndex: 0,
  } as object,
  text: {
    ...reset,
    display: 'inline',
    padding: 0,
    whiteSpace: 'pre-wrap',
    wordWrap: 'break-word',
  } as object,
})
