import { useLocalSearchParams } from 'expo-router'
import { ShopScreen } from '@/web-pages/ShopScreen'

export default function Shop() {
  const { path } = useLocalSearchParams<{ path?: string }>()
  return <ShopScreen path={path} />
}
