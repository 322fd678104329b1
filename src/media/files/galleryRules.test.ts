import { expect, it } from 'vitest'
import {
  formatDuration,
  newAlbumId,
  pickedName,
  planChannelSends,
  planChatSends,
  saveNameOf,
  sentImageName,
  tileSize,
  toggleSelected,
} from './galleryRules'
import type { UploadResult } from './uploads'

const UUID = '0F8FAD5B-D9CB-469F-A165-70867728950E'

it('counts the chosen in their order, up to the most that one send takes', () => {
  const ten = Array.from('abcdefghij')
  expect(toggleSelected(ten, 'k')).toEqual({ selected: ten, full: true })
  expect(toggleSelected(ten, 'a')).toEqual({ selected: ten.slice(1), full: false })
  expect(toggleSelected(['b'], 'a')).toEqual({ selected: ['b', 'a'], full: false })
})

it.each([
  [59_499, '0:59'],
  [59_500, '1:00'],
  [3_600_000, '1:00:00'],
  [-5, '0:00'],
  [NaN, '0:00'],
])('writes %d ms as %s', (ms, text) => expect(formatDuration(ms)).toBe(text))

it('fits three tiles into a window of any width', () => {
  expect([tileSize(360), tileSize(2)]).toEqual([118, 1])
})

it('makes album ids of the time and eight random digits', () => {
  expect(newAlbumId(36 ** 3 + 0.7, () => 0.999)).toBe('al1000zzzzzzzz')
})

it.each([
  ['image', 'IMG_1234.jpg', 'image/jpeg', 'IMG_1234.jpg'],
  ['image', '1234567', 'image/png', 'photo-5.png'],
  ['image', `${UUID}.HEIC`, 'image/heic', 'photo-5.heic'],
  ['image', ' ', 'image/bmp', 'photo-5.jpg'],
  ['video', null, 'video/quicktime', 'video-5.mov'],
  ['video', '123456.MP4', 'video/webm', 'video-5.mp4'],
] as const)('calls a picked %s named %s (%s) %s', (kind, name, mime, expected) => {
  expect(pickedName(kind, name, mime, 5)).toBe(expected)
})

it('gives a re-encoded picture the ending of a JPEG', () => {
  expect([' ', 'a.b.png', '.png'].map((name) => sentImageName(name, 'image/jpeg'))).toEqual([
    'photo.jpg',
    'a.b.jpg',
    '.png.jpg',
  ])
  expect(sentImageName('a.png', 'image/webp')).toBe('a.webp')
  expect(sentImageName('a.webp', 'image/png')).toBe('a.png')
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

it.each([
  ['photo.jpg', '/uploads/x.webp', 'image', 'photo.webp'],
  ['holiday.jpeg', '/uploads/x.jpg?v=2', 'image', 'holiday.jpeg'],
  ['report.docx', '/uploads/x.pdf', 'file', 'report.docx'],
  ['report', '/uploads/x.PDF', 'file', 'report.pdf'],
  [null, '/uploads/x.png#a/b', 'image', 'x.png'],
  [' ', 'https://a.example/', 'image', 'tavik-image'],
] as const)('saves %s of %s as %s', (name, url, kind, expected) => {
  expect(saveNameOf(name, url, kind)).toBe(expected)
})
