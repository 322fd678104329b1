import { expect, it } from 'vitest'
import { channelFiles, chatFiles } from './fileTargets'

const file = { uri: 'blob:1', name: 'voice-1.m4a' }
const voice = { duration: 3, waveform: 'AAAA' }
const stored = { url: '/uploads/1.m4a', fileSize: 9, type: 'video' as const }

it('names a file in a chat by its words, in a channel by its own field, and keeps a voice note one', () => {
  const inChat = chatFiles(1).planFile(stored, file, 7, voice)
  expect(inChat).toMatchObject({ content: 'voice-1.m4a', type: 'file', replyTo: 7, voice })
  const inChannel = channelFiles(1).planFile(stored, file, 7, voice)
  expect(inChannel).toMatchObject({ content: '', fileName: 'voice-1.m4a', type: 'file', replyTo: 7, voice })
  const picture = channelFiles(1).planFile({ ...stored, type: 'image' }, file, null)
  expect(picture).toMatchObject({ type: 'image', fileUrl: stored.url })
})
