/*
 * Connects the music bot and the studio bot to the service: creates their accounts, lists their
 * commands over routes and passes socket events on to them. Commands and presses become a Turn,
 * which holds the room, the bot, the asker and the language, and then go to the module of the bot
 * concerned. Suggestions for songs need no Turn and are sent straight back to the asking socket.
 */
import { type BotCommandAnswer, type ChannelApp, type MusicBot, P } from '@/core/protocol'
import { accountByUsername } from '../accounts/accounts'
import { createAccount } from '../accounts/newAccounts'
import { Fields } from '../base/fields'
import { refuseCode } from '../base/refusal'
import type { Routes } from '../base/routes'
import type { Service } from '../base/service'
import type { Events, Incoming } from '../base/sockets'
import type { Community } from '../base/world'
import { portrait } from '../seed/media'
import { communityOf, newCommunitySeat, roomOf } from '../servers/communities'
import { roomMessageOf } from '../servers/roomMessages'
import { holds } from '../servers/serverRights'
import { refusalOfPress, type Turn } from './botMessages'
import { MUSIC_COMMANDS, pressMusic, runMusic } from './musicBot'
import { findSongs } from './songs'
import { pressStudio, runStudio, STUDIO_COMMANDS } from './studioApp'

/**
 * Accounts are created under these usernames and found again by them, so both sides must use the
 * same constant.
 */
const MUSIC = 'tavik_music'
const STUDIO = 'studio_helper'
const MOST_SUGGESTIONS = 6

/** The two bots of the demo world, at home in one server. */
export function addBots(service: Service, community: Community): void {
  const join = (username: string, displayName: string, picture: number) => {
    const { user } = createAccount(service, {
      kind: 'bot',
      isStaged: true,
      user: { username, displayName, avatar: portrait(service, picture) },
    })
    // This seat is what counts as being installed: without it the bot's account exists but botIn
    // does not find it.
    community.members.set(user.id, newCommunitySeat(community))
  }
  join(MUSIC, 'Tavik Music', 2)
  join(STUDIO, 'Studio Helper', 3)
}

/** Nothing when the bot is no member of the server. */
function botIn(service: Service, community: Community, username: string) {
  const bot = accountByUsername(service.world, username)
  return bot && community.members.has(bot.user.id) ? bot : undefined
}

export function botRoutes(service: Service): Routes {
  return {
    'GET /bots/servers/:id': ({ me, params }): { bots: MusicBot[] } => {
      const { community } = communityOf(service, params.id('id'), me.user.id)
      const music = accountByUsername(service.world, MUSIC)
      // Without an account there is no bot to list. With an account but no seat it is still
      // listed, with installed false.
      if (!music) return { bots: [] }
      const { id, displayName: name, avatar } = music.user
      const installed = community.members.has(id)
      return { bots: [{ key: 'music', id, name, avatar, installed, commands: MUSIC_COMMANDS }] }
    },

    'GET /bots/channels/:id/commands': ({ me, params }): { apps: ChannelApp[] } => {
      const { community } = roomOf(service, params.id('id'), me.user.id)
      const studio = botIn(service, community, STUDIO)
      if (!studio) return { apps: [] }
      const { id, displayName: name, username, avatar } = studio.user
      return { apps: [{ id, name, username, avatar, commands: STUDIO_COMMANDS }] }
    },
  }
}

/** Where somebody speaks to a bot; they must be able to write there. */
function turnFor(service: Service, { me, body }: Incoming, username: string): Turn {
  const { community, room, rights } = roomOf(service, body.id('channelId'), me.user.id)
  // The right to write is checked before the bot is looked for, so somebody without it gets
  // "forbidden" even where the bot is absent.
  if (!holds(rights, P.SEND_MESSAGES)) refuseCode('forbidden')
  const bot = botIn(service, community, username) ?? refuseCode('bot_absent')
  return { service, community, room, bot, me, lang: body.oneOf('lang', ['fa', 'en']) }
}

export function botEvents(service: Service): Events {
  return {
    'bot:command': (incoming): BotCommandAnswer => {
      const { body } = incoming
      const name = body.text('name')
      // The presence of "app" picks the bot: without it the music bot gets its arguments as one
      // text, with it the studio bot gets named options, empty when none were sent.
      if (!body.has('app')) return runMusic(turnFor(service, incoming, MUSIC), name, body.text('args'))
      return runStudio(turnFor(service, incoming, STUDIO), name, body.inner('options') ?? new Fields({}))
    },

    'bot:component': (incoming): BotCommandAnswer => {
      const { me, body } = incoming
      const { message } = roomMessageOf(service, me, body.id('channelId'), body.id('messageId'))
      const customId = body.text('customId')
      const values = body.has('values') ? body.list('values', 25) : []
      // Checked before either bot is called, so a control that is missing or disabled, or a bad
      // choice of values, never reaches their code.
      const error = refusalOfPress(message, customId, values)
      if (error) return { error }
      // Music cards lie under meta.bot; a message without one belongs to the studio bot.
      if (message.meta?.bot) return pressMusic(turnFor(service, incoming, MUSIC), message, customId)
      return pressStudio(turnFor(service, incoming, STUDIO), message, customId, values)
    },

    'bot:autocomplete': ({ me, body, socket }) => {
      // The result is not used, but a refusal thrown here ends the event before the search.
      roomOf(service, body.id('channelId'), me.user.id)
      const choices = findSongs(service, body.text('value'))
        .slice(0, MOST_SUGGESTIONS)
        .map(({ title, author }) => ({ name: `${title} — ${author}`, value: title }))
      // The choices travel as an event of their own to the asking socket, not in the
      // acknowledgement; the reqId is sent back so that an answer can be matched to its question.
      service.live.send([socket.id], 'bot:autocomplete', { reqId: body.text('reqId'), choices })
    },
  }
}
