import type { Badges, ChannelApp, GifPage, MusicBot, WornState } from '@/core/protocol'
import { accountApi } from './apiAccount'
import { record } from './apiAnswers'
import { chatsApi } from './apiChats'
import { peopleApi } from './apiPeople'
import { channelsApi, serversApi } from './apiServers'

/** One function for each thing the service can be asked. Fails with an `ApiError`, or with `SessionOver`. */
export const api = {
  ...accountApi,
  ...peopleApi,
  ...chatsApi,
  ...serversApi,
  ...channelsApi,

  serverBots: (serverId: number) => record<{ bots: MusicBot[] }>('GET', `/bots/servers/${serverId}`),
  channelCommands: (channelId: number) =>
    record<{ apps: ChannelApp[] }>('GET', `/bots/channels/${channelId}/commands`),
  shopState: () => record<{ visible: boolean }>('GET', '/shop/state'),
  shopWorn: () => record<WornState>('GET', '/shop/worn'),
  badges: () => record<Badges>('GET', '/badges'),
  /** The caller builds the whole path. */
  listGifs: (path: string) => record<GifPage>('GET', path),
}
