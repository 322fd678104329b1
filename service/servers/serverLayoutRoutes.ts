/*
 * Serves the requests that add, change and remove the channels and sections of one server. Each
 * handler first gets the server through communityToManage with MANAGE_CHANNELS, edits the
 * community and its rooms in place, and then calls tellMembers. Names and section ids pass through
 * the two readers at the bottom, which refuse bad input before anything has changed.
 */
import { LIMITS, P, type Channel } from '@/core/protocol'
import type { Fields } from '../base/fields'
import { badRequest, refuse } from '../base/refusal'
import type { Call, Routes } from '../base/routes'
import type { Service } from '../base/service'
import type { Community, Room } from '../base/world'
import { channelOf, communityToManage, tellMembers } from './communities'
import { addRoom, addSection } from './newCommunity'
import { leaveVoice } from './voiceRooms'

/** The channels and sections of a server. */
export function serverLayoutRoutes(service: Service): Routes {
  const managed = ({ me, params }: Call) =>
    communityToManage(service, params.id('id'), me.user.id, P.MANAGE_CHANNELS)

  const managedRoom = (call: Call): { community: Community; room: Room } => {
    // The right is checked before the lookup, so a caller without it does not learn whether the
    // channel exists. The search covers this server's rooms alone: an id from another server ends
    // in 404.
    const community = managed(call)
    const room = community.rooms.find(({ id }) => id === call.params.id('cid'))
    return room ? { community, room } : refuse(404, 'srv.errChannelNotFound')
  }

  const managedSection = (call: Call) => {
    const community = managed(call)
    const section = community.sections.find(({ id }) => id === call.params.id('sid'))
    return section ? { community, section } : refuse(404, 'error.notFound')
  }

  return {
    'POST /servers/:id/channels': (call): Channel => {
      const { me, body } = call
      const community = managed(call)
      const type = body.oneOf('type', ['text', 'voice', 'announce'])
      const room = addRoom(service, community, readName(body), type, {
        sectionId: readSection(body, community),
      })
      tellMembers(service, community, 'channels')
      return channelOf(service, community, room, me.user.id)
    },

    'PATCH /servers/:id/channels/:cid': (call) => {
      const { body } = call
      const { community, room } = managedRoom(call)
      // A body with sectionId, even a null one, only moves the channel; a name or topic beside it
      // is ignored. Without it a name is required.
      if (body.has('sectionId')) {
        room.sectionId = readSection(body, community)
      } else {
        const name = readName(body)
        // A missing topic leaves the description as it is, a blank one clears it to null. The name
        // has been read by now, so a bad name changes neither.
        if (body.has('topic'))
          room.description = body.optionalText('topic', LIMITS.channelTopic)?.trim() || null
        room.name = name
      }
      tellMembers(service, community, 'channels')
    },

    'DELETE /servers/:id/channels/:cid': (call) => {
      const { community, room } = managedRoom(call)
      // leaveVoice deletes from the map being walked here, which a Map iterator allows.
      for (const userId of room.voices.keys()) leaveVoice(service, room, userId)
      community.rooms = community.rooms.filter((other) => other !== room)
      service.world.rooms.delete(room.id)
      tellMembers(service, community, 'channels')
    },

    'POST /servers/:id/sections': (call) => {
      const community = managed(call)
      const section = addSection(service, community, readName(call.body))
      tellMembers(service, community, 'channels')
      return section
    },

    'PATCH /servers/:id/sections/:sid': (call) => {
      const { community, section } = managedSection(call)
      section.name = readName(call.body)
      tellMembers(service, community, 'channels')
    },

    'DELETE /servers/:id/sections/:sid': (call) => {
      const { community, section } = managedSection(call)
      community.sections = community.sections.filter((other) => other !== section)
      // Channels outlive their section: they fall back to null, the value for no section.
      for (const room of community.rooms) if (room.sectionId === section.id) room.sectionId = null
      tellMembers(service, community, 'channels')
    },
  }
}

function readName(body: Fields): string {
  const name = body.optionalText('name')?.trim()
  if (!name) refuse(400, 'error.nameNeeded')
  // Spreading counts code points, so an emoji stored as two UTF-16 units counts as one.
  return [...name].length > LIMITS.channelName ? refuse(400, 'error.nameInvalid') : name
}

function readSection(body: Fields, community: Community): number | null {
  const sectionId = body.optionalId('sectionId')
  // Null needs no lookup; any other id must belong to a section of this very server.
  const isKnown = sectionId === null || community.sections.some((section) => section.id === sectionId)
  return isKnown ? sectionId : badRequest()
}
