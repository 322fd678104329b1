import { expect, it } from 'vitest'
import { newAlbumId, planChannelSends, planChatSends } from './mediaSendRules'
import type { UploadResult } from './uploads'

it('makes album ids of the time and eight random digits', () => {
  expect(newAlbumId(36 ** 3 + 0.7, () => 0.999)).toBe('al1000zzzzzzzz')
})

const picture: UploadResult = { url: '/uploads/1.jpg', fileName: '1.jpg', fileSize: 9, type: 'image' }

const paper: UploadResult = { url: '/uploads/2.bin', fileName: 'tax.pdf', fileSize: 5, type: 'file' }

it('sends the pictures of a batch as one album, the caption and the reply on the first', () => {
  expect(planChatSends([null, picture, picture], ' hi ', 42, 'al1')).toMatchObject([
    { content: 'hi', type: 'image', fileUrl: picture.url, replyTo: 42, albumId: 'al1' },
    { content: '', replyTo: null, albumId: 'al1' },
  ])
})

it('sends a caption that no picture took as a text of its own', () => {
  const plan = planChatSends([paper], 'look', 42, 'al1')
  expect(plan).toMatchObject([
    { content: 'tax.pdf', type: 'file', replyTo: 42 },
    { content: 'look', type: 'text', replyTo: null },
  ])
  expect(plan[0]).not.toHaveProperty('albumId')
})

it('sends a file of no told kind as a file, never as a line of text', () => {
  expect(planChatSends([{ url: '/uploads/3' }], '', null, 'al1')).toMatchObject([
    { content: 'file', type: 'file', fileUrl: '/uploads/3' },
  ])
})

it('sends nothing when nothing went up, whatever the caption', () => {
  expect([planChatSends([null], 'hi', 1, 'al1'), planChannelSends([null], 'hi', 1)]).toEqual([[], []])
})

it('puts the caption of a channel on the first file of any kind', () => {
  expect(planChannelSends([paper, picture], 'look', 7)).toMatchObject([
    { content: 'look', type: 'file', replyTo: 7 },
    { content: '', type: 'image', replyTo: null },
  ])
})
