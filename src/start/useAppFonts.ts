import { Vazirmatn_400Regular } from '@expo-google-fonts/vazirmatn/400Regular'
import { Vazirmatn_500Medium } from '@expo-google-fonts/vazirmatn/500Medium'
import { Vazirmatn_600SemiBold } from '@expo-google-fonts/vazirmatn/600SemiBold'
import { Vazirmatn_700Bold } from '@expo-google-fonts/vazirmatn/700Bold'
import { Vazirmatn_800ExtraBold } from '@expo-google-fonts/vazirmatn/800ExtraBold'
import { useFonts } from 'expo-font'
import { useEffect, useState } from 'react'
import { fonts } from '@/ui/theme'

const PATIENCE_MS = 3000

/** true once texts can be drawn; until late faces come they are drawn in the system's own. */
export function useAppFonts(): boolean {
  const [loaded, failure] = useFonts({
    [fonts.regular]: Vazirmatn_400Regular,
    [fonts.medium]: Vazirmatn_500Medium,
    [fonts.semibold]: Vazirmatn_600SemiBold,
    [fonts.bold]: Vazirmatn_700Bold,
    [fonts.extrabold]: Vazirmatn_800ExtraBold,
  })
  const settled = loaded || failure !== null
  const [waitedLong, setWaitedLong] = useState(false)
  useEffect(() => {
    if (settled) return
    const timer = setTimeout(() => setWaitedLong(true), PATIENCE_MS)
    return () => clearTimeout(timer)
  }, [settled])
  return settled || waitedLong
}
