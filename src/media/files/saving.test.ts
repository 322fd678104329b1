import { beforeEach, expect, it, vi } from 'vitest'
import { isolateLtr } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { SaveError } from '@/platform/media/saveError'
import type { SavedFile } from '@/platform/types'
import { useToast } from '@/ui/toast/toast'
import { openFile, saveAllToPhone, saveToPhone } from './saving'

const phone = vi.hoisted(() => ({
  save: vi.fn<(url: string, id: string, kind: string, name: string) => Promise<SavedFile>>(),
  exists: vi.fn(async (_uri: string) => true),
  open: vi.fn(async () => true),
  addListener: vi.fn(),
}))
vi.mock('@/platform/media/tavikGallery', () => ({ TavikGallery: phone }))

const toasts: (string | null)[] = []
useToast.subscribe(({ message }) => toasts.push(message))

let count = 0
const picture = () => ({ fileUrl: `/uploads/${++count}.webp`, fileName: 'photo.jpg', type: 'image' })
const copyOf = async (url: string) => ({ uri: `content:${url}`, mime: 'image/webp', folder: 'Pictures' })

beforeEach(() => {
  toasts.length = 0
  vi.clearAllMocks()
  phone.save.mockImplementation(copyOf)
})

it('saves a file once, by whatever address and however often it is asked', async () => {
  const item = picture()
  const { fileUrl } = item
  const full = { ...item, fileUrl: `https://tavik.example${fileUrl}` }
  await Promise.all([saveToPhone(item), saveToPhone(full)])
  expect(phone.save).toHaveBeenCalledOnce()
  expect(phone.save).toHaveBeenCalledWith(full.fileUrl, full.fileUrl, 'image', 'photo.webp')
  expect(toasts).toEqual([t('save.saving'), t('save.saving'), t('save.imageSaved')])

  await saveToPhone(item)
  expect(phone.save).toHaveBeenCalledOnce()
  phone.exists.mockResolvedValueOnce(false)
  await saveToPhone(item)
  expect(phone.save).toHaveBeenCalledTimes(2)
})

it('saves an album one by one and counts what it got', async () => {
  phone.save.mockRejectedValueOnce(new SaveError('ERR_SAVE_GONE'))
  await saveAllToPhone([picture(), picture(), picture()])
  expect(toasts).toEqual([t('save.saving'), t('save.gone'), t('save.manySaved_other', { n: 2 })])
})

it('hands a file to another app, and says where it lies when none takes it', async () => {
  const paper = { fileUrl: '/uploads/a.bin', fileName: 'a.xyz', type: 'file' }
  await openFile(paper, () => true)
  expect(phone.open).toHaveBeenCalledWith('content:https://tavik.example/uploads/a.bin', 'image/webp')
  expect(toasts).toEqual([])
  phone.open.mockResolvedValueOnce(false)
  await openFile(paper, () => true)
  expect(phone.save).toHaveBeenCalledOnce()
  expect(toasts[0]).toContain('Pictures')
})

it('opens nothing over what the user does by now', async () => {
  await openFile({ fileUrl: '/uploads/late.pdf', fileName: 'late.pdf', type: 'file' }, () => false)
  expect(phone.open).not.toHaveBeenCalled()
  expect(toasts).toEqual([t('save.fileSaved', { folder: isolateLtr('Pictures') })])
})
