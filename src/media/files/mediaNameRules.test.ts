import { expect, it } from 'vitest'
import { pickedName, sentImageName } from './mediaNameRules'

const UUID = '0F8FAD5B-D9CB-469F-A165-70867728950E'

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
