import { create } from 'zustand'
import { absoluteUrl } from '@/core/service/serviceAddress'
import { t, tp } from '@/i18n/text'
import { TavikGallery } from '@/platform/media/tavikGallery'
import { links } from '@/platform/otherApps/links'
import type { SavedFile, SaveKind } from '@/platform/types'
import { toast } from '@/ui/toast/toast'
import { folderLabel, saveErrorKey, saveKindOf, saveNameOf } from './savingRules'

/** The file of a message. */
export interface SaveItem {
  /** As the message carries it: a path on the service or a full address. */
  fileUrl: string | null
  fileName?: string | null
  type?: string
}

const FAILURE_MS = 4000
const NO_APP_MS = 4500

/** By full address, so that a path and the address it stands for are one file. */
const useSaves = create<{ progress: Record<string, number> }>()(() => ({ progress: {} }))
const copies = new Map<string, SavedFile>()
const running = new Map<string, Promise<SavedFile | null>>()
let isListening = false

const addressOf = ({ fileUrl }: SaveItem): string => absoluteUrl(fileUrl) ?? ''

/** From 0 to 1 while the file is being saved, else undefined. */
export const useSaveProgress = (fileUrl: string | null | undefined): number | undefined =>
  useSaves((state) => state.progress[absoluteUrl(fileUrl) ?? ''])

function setProgress(url: string, fraction: number): void {
  useSaves.setState(({ progress }) => ({ progress: { ...progress, [url]: fraction } }))
}

function listenOnce(): void {
  if (isListening) return
  isListening = true
  TavikGallery?.addListener('onSaveProgress', ({ id, fraction }) => {
    if (running.has(id)) setProgress(id, fraction)
  })
}

const codeOf = (failure: unknown): string | null => {
  const code: unknown = failure instanceof Error ? Reflect.get(failure, 'code') : null
  return typeof code === 'string' ? code : null
}

/** One save of a file at a time; whoever asks meanwhile shares it. Tells of its failure by itself. */
function run(item: SaveItem): Promise<SavedFile | null> {
  const url = addressOf(item)
  const known = running.get(url)
  if (known) return known
  if (!TavikGallery || !url) return Promise.resolve(null)
  listenOnce()
  setProgress(url, 0)
  const kind = saveKindOf(item.type)
  const saving = TavikGallery.save(url, url, kind, saveNameOf(item.fileName, item.fileUrl ?? '', kind))
    .then((copy) => {
      copies.set(url, copy)
      return copy
    })
    .catch((failure: unknown) => {
      toast(t(saveErrorKey(codeOf(failure))), '⚠️', FAILURE_MS)
      return null
    })
    .finally(() => {
      running.delete(url)
      useSaves.setState(({ progress: { [url]: _, ...progress } }) => ({ progress }))
    })
  running.set(url, saving)
  return saving
}

/** The copy made earlier, unless the user has deleted it since. */
async function savedCopy(url: string): Promise<SavedFile | null> {
  const copy = copies.get(url)
  if (!copy || !TavikGallery) return null
  if (await TavikGallery.exists(copy.uri).catch(() => false)) return copy
  copies.delete(url)
  return null
}

function doneText(kind: SaveKind, { folder }: SavedFile): string {
  if (kind === 'file') return t('save.fileSaved', { folder: folderLabel(folder) })
  return t(kind === 'image' ? 'save.imageSaved' : 'save.videoSaved')
}

const openAddress = (url: string) => links.open(url).catch(() => {})

/** Puts a message's file on the phone and tells how it went. Never fails. */
export async function saveToPhone(item: SaveItem): Promise<void> {
  const url = addressOf(item)
  if (!TavikGallery) return openAddress(url)
  const tellDone = (copy: SavedFile) => toast(doneText(saveKindOf(item.type), copy), '✅')
  const known = await savedCopy(url)
  if (known) return tellDone(known)
  toast(t('save.saving'))
  // The save under way tells of its own end.
  if (running.has(url)) return
  const copy = await run(item)
  if (copy) tellDone(copy)
}

/** One after another, with one summary. Never fails. */
export async function saveAllToPhone(items: readonly SaveItem[]): Promise<void> {
  const [first, ...others] = items
  if (!first) return
  if (others.length === 0) return saveToPhone(first)
  if (!TavikGallery) return openAddress(addressOf(first))
  toast(t('save.saving'))
  let count = 0
  for (const item of items) {
    if ((await savedCopy(addressOf(item))) ?? (await run(item))) count += 1
  }
  if (count > 0) toast(tp('save.manySaved', count), '✅')
}

/**
 * Hands a message's file to another app, saving it first when it must. Never fails. `isAwaited`: after a long save
 * the user may do something else, over which nothing should open.
 */
export async function openFile(item: SaveItem, isAwaited: () => boolean): Promise<void> {
  const url = addressOf(item)
  if (!TavikGallery) return openAddress(url)
  if (running.has(url)) return
  const copy = (await savedCopy(url)) ?? (await run(item))
  if (!copy) return
  if (!isAwaited()) return toast(doneText('file', copy), '✅')
  const isOpen = await TavikGallery.open(copy.uri, copy.mime).catch(() => false)
  if (!isOpen) toast(t('save.noApp', { folder: folderLabel(copy.folder) }), '📁', NO_APP_MS)
}
