import { useLocalSearchParams } from 'expo-router'
import { WorldScreen } from '@/web-pages/world/WorldScreen'

export default function World() {
  const { id } = useLocalSearchParams<{ id?: string }>()
  return <WorldScreen id={id} />
}
