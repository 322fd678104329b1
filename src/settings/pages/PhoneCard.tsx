import { useCallback, useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { t } from '@/i18n/text'
import { foreground } from '@/platform/device/foreground'
import { ForwardMark } from '@/ui/ForwardMark'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles } from '@/ui/theme'
import { Card } from '../kit/Card'
import { Row } from '../kit/Row'
import { PHONE_ROWS, type PhoneRow, readPhoneRows } from './phoneRows'

function OpenLabel({ text }: { text: string }) {
  return (
    <View style={[styles.open, readingRow()]}>
      <AppText maxFontSizeMultiplier={1.2} style={styles.label}>
        {text}
      </AppText>
      <ForwardMark color={colors.accent} />
    </View>
  )
}

/** Shown only while the phone keeps something from the app. */
export function PhoneCard() {
  const [rows, setRows] = useState<PhoneRow[]>([])
  const read = useCallback(() => {
    readPhoneRows().then(setRows, () => {})
  }, [])
  useEffect(() => {
    read()
    return foreground.listen((isActive) => isActive && read())
  }, [read])
  if (rows.length === 0) return null
  return (
    <Card title={t('notif.phone')}>
      {rows.map((name, place) => {
        const { title, desc, action, open } = PHONE_ROWS[name]
        return (
          <Row
            key={name}
            title={t(title)}
            desc={t(desc)}
            right={<OpenLabel text={t(action)} />}
            onPress={() => void open().then(read, read)}
            last={place === rows.length - 1}
          />
        )
      })}
    </Card>
  )
}

const styles = StyleSheet.create({
  open: { alignItems: 'center', gap: 4 },
  label: { ...textStyles.note, fontFamily: fonts.medium, color: colors.accent },
})
