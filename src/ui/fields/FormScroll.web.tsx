import { ScrollView, type ScrollViewProps, StyleSheet, View } from 'react-native'
import { KeyboardSpace } from './KeyboardSpace'

/** Scrolls a form. Browsers bring the field that is written in into sight by themselves. */
export const FormScroll = (props: ScrollViewProps) => (
  <View style={styles.place}>
    <KeyboardSpace>
      <ScrollView keyboardShouldPersistTaps="handled" {...props} />
    </KeyboardSpace>
  </View>
)

const styles = StyleSheet.create({
  place: { flex: 1, minHeight: 0 },
})
