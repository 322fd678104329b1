import { useLocalSearchParams } from 'expo-router'
import { GamesScreen } from '@/web-pages/GamesScreen'

export default function Games() {
  const { path } = useLocalSearchParams<{ path?: string }>()
  return <GamesScreen path={path} />
}
