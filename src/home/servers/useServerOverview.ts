import { useFocusEffect } from 'expo-router'
import { useCallback, useEffect, useMemo, useRef } from 'react'
import { useChannels } from '@/messaging/channels/channelsStore'
import { useChat } from '@/messaging/chats/chatStore'
import { foreground } from '@/platform/device/foreground'
import { askForVoices, loadOverview, refreshOverview, useServersHome } from './serversHomeStore'
import {
  type ServersOverview,
  type ServerVoice,
  voiceByServer,
  voiceOwnersFromOverview,
} from './serverVoiceRules'

const POLL_MS = 60_000
const BACK_AGE_MS = 30_000

/** The overview, kept fresh while the screen has the focus. */
export function useServerOverview(serverCount: number): ServersOverview | null {
  useFocusEffect(
    useCallback(() => {
      void refreshOverview()
      const timer = setInterval(() => {
        if (foreground.isActive()) void loadOverview()
      }, POLL_MS)
      const unlisten = foreground.listen((active) => {
        if (active) void refreshOverview(BACK_AGE_MS)
      })
      return () => {
        clearInterval(timer)
        unlisten()
      }
    }, []),
  )

  const countBefore = useRef(serverCount)
  useEffect(() => {
    if (countBefore.current === serverCount) return
    countBefore.current = serverCount
    if (useServersHome.getState().overviewAt) void loadOverview()
  }, [serverCount])

  return useServersHome((state) => state.overview)
}

/** Failed, with nothing older to show. */
export const useOverviewFailed = (): boolean =>
  useServersHome(({ overview, overviewFailed }) => overviewFailed && overview === null)

export function useVoiceQueries(serverIds: readonly number[]): void {
  const connected = useChat((state) => state.socketConnected)
  useEffect(() => {
    if (connected) askForVoices(serverIds)
  }, [serverIds, connected])
}

export function useVoiceByServer(serverIds: readonly number[]): Record<number, ServerVoice> {
  const voice = useChannels((state) => state.voice)
  const details = useChannels((state) => state.details)
  const overview = useServersHome((state) => state.overview)
  const told = useServersHome((state) => state.voiceServerOf)
  return useMemo(() => {
    const opened = Object.values(details).flatMap(({ id, channels }) =>
      channels.filter(({ type }) => type === 'voice').map((channel) => [channel.id, id]),
    )
    const owners = { ...voiceOwnersFromOverview(overview), ...told, ...Object.fromEntries(opened) }
    return voiceByServer(voice, owners, serverIds)
  }, [voice, details, overview, told, serverIds])
}
