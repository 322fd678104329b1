/*
 * Takes in uploaded files, keeps them in the service's folder and serves them again. An upload
 * passes the token check and the multipart parser, then a route checks the part and stores it
 * under a random name. The extension chosen there carries the decision to the serving side, where
 * '.bin' means saving instead of showing. Files can also be promised: a function waits in a map
 * shared through the service until the first request writes its result to the same folder.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import express, {
  type NextFunction,
  type Request,
  type RequestHandler,
  type Response,
  type Router,
} from 'express'
import multer from 'multer'
import type { Uploaded } from '@/core/protocol'
import { tellPresence } from '../accounts/accounts'
import { Refusal, refuse } from '../base/refusal'
import { accountBehind, tokenOf, type Routes } from '../base/routes'
import { randomText } from '../base/secrets'
import { sentence } from '../base/sentences'
import type { Service } from '../base/service'
import type { UploadedPart } from './uploadedPart'

const MAX_BYTES = 100_000_000

/** What may open in a browser; everything else is only handed over for saving. */
const MEDIA: Record<string, string> = {
  'image/png': 'png',
  'image/jpeg': 'jpg',
  'image/webp': 'webp',
  'image/gif': 'gif',
  'video/mp4': 'mp4',
  'video/webm': 'webm',
  'video/quicktime': 'mov',
  'audio/mpeg': 'mp3',
  'audio/mp4': 'm4a',
  'audio/x-m4a': 'm4a',
  'audio/aac': 'aac',
  'audio/ogg': 'ogg',
  'audio/webm': 'weba',
  'audio/wav': 'wav',
  'audio/x-wav': 'wav',
}

/** How the files of a family begin, whatever they claim to be; a video may say it a little later. */
const STARTS: Record<string, RegExp> = {
  image: /^(89504e47|ffd8ff|47494638|52494646)/,
  video: /^(1a45dfa3|.{8}66747970)/,
}

/**
 * Eight bytes make sixteen hex digits, enough for the video pattern that skips four bytes and
 * compares the next four. A shorter file or a family without a pattern gives false.
 */
const isOf = (family: string, bytes: Buffer) =>
  STARTS[family]?.test(bytes.subarray(0, 8).toString('hex')) ?? false

/** Reads the one part of an upload, after the token was found good. */
export function receiveUploads(router: Router, service: Service): void {
  // Without the charset, names outside Latin-1 would arrive garbled.
  const parts = multer({
    storage: multer.memoryStorage(),
    limits: { fileSize: MAX_BYTES, files: 1 },
    defParamCharset: 'utf8',
  })
  const signedIn = (request: Request, response: Response, next: NextFunction) => {
    try {
      accountBehind(service, tokenOf(request))
      next()
    } catch (error) {
      // Only a refusal becomes an answer here; other errors go on to Express.
      if (!(error instanceof Refusal)) throw error
      response.status(error.status).json(error.body)
    }
  }
  // Express knows an error handler by its four parameters, so the unused ones must stay.
  const failed = (error: unknown, _request: Request, response: Response, _next: NextFunction) => {
    const tooBig = error instanceof multer.MulterError && error.code === 'LIMIT_FILE_SIZE'
    response
      .status(tooBig ? 413 : 400)
      .json({ error: sentence(tooBig ? 'error.fileTooBig' : 'error.uploadFailed') })
  }
  // The token check comes first so that a refused request is not read into memory. Any field name
  // is let through, as the routes compare it themselves.
  router.use('/upload', signedIn, parts.any(), failed)
}

export function uploadRoutes(service: Service): Routes {
  return {
    'POST /upload': ({ part }): Uploaded => {
      if (part?.field !== 'file') refuse(400, 'error.noFile')
      const [family = ''] = part.type.split('/')
      const shown = family === 'image' || family === 'video' ? family : null
      // Only pictures and videos are compared with their bytes. An 'audio/mpeg' part is reported
      // as 'file' but keeps its mp3 extension; an 'image/png' part holding a web page is reported
      // as 'file' and stored as '.bin'.
      const isTrue = shown === null || isOf(shown, part.bytes)
      const type = shown && part.type in MEDIA && isTrue ? shown : 'file'
      const url = keepFile(service, part.bytes, isTrue ? part.type : '')
      return { url, fileName: part.name, fileSize: part.bytes.length, type }
    },

    'POST /upload/avatar': ({ me, part }) => {
      // A refused picture throws before the assignment, so the former avatar stays. The presence
      // is told after it, with the new address in place.
      me.user.avatar = keepPicture(service, part, 'avatar')
      tellPresence(service, me)
      return { url: me.user.avatar }
    },

    'POST /upload/banner': ({ me, part }) => {
      me.user.banner = keepPicture(service, part, 'banner')
      return { url: me.user.banner }
    },

    'DELETE /upload/banner': ({ me }) => {
      me.user.banner = null
    },
  }
}

/** Stores a file under a name of the service's own and gives its address. */
function keepFile(service: Service, bytes: Buffer, type: string, name = randomText(12)): string {
  // The client's own file name is no part of the path; it only goes back in the answer.
  const fileName = `${name}.${MEDIA[type] ?? 'bin'}`
  writeFileSync(path.join(service.filesFolder, fileName), bytes)
  return `/uploads/${fileName}`
}

/** A file that is made when somebody first asks for it. */
export function promiseFile(service: Service, fileName: string, make: () => Buffer): string {
  service.promisedFiles.set(fileName, make)
  return `/uploads/${fileName}`
}

/** Stored files, by ranges too, so that sound and video can be wound. */
export function serveFiles(service: Service): RequestHandler[] {
  const keepPromise: RequestHandler = (request, _response, next) => {
    // The path starts with a slash, the keys of promised files do not.
    const fileName = request.path.slice(1)
    const make = service.promisedFiles.get(fileName)
    if (make) {
      const file = path.join(service.filesFolder, fileName)
      // A promised name may hold a folder, such as 'gifs/', which has to exist before the write.
      mkdirSync(path.dirname(file), { recursive: true })
      writeFileSync(file, make())
    }
    // Deleted only after the write: if making the file throws, the promise stays for the next
    // request.
    service.promisedFiles.delete(fileName)
    next()
  }
  const files = express.static(service.filesFolder, {
    index: false,
    immutable: true,
    maxAge: '1h',
    setHeaders: (response, file) => {
      response.set('X-Content-Type-Options', 'nosniff')
      if (file.endsWith('.bin')) response.set('Content-Disposition', 'attachment')
    },
  })
  const fail: RequestHandler = (_request, response, next) => {
    const prepared = service.faults.answerFor('GET /uploads')
    if (prepared) response.status(prepared.status ?? 500).json(prepared.body ?? {})
    else service.faults.pass('GET /uploads', next)
  }
  // The order matters: a prepared failure leaves the promise untouched, and a promised file must
  // be on disk before the static handler looks for it.
  return [fail, keepPromise, files]
}

function keepPicture(service: Service, part: UploadedPart | null, field: string): string {
  // Checked from field to claimed type to bytes, each with its own refusal; a missing part fails
  // the first.
  if (part?.field !== field) refuse(400, 'auth.err.noImage')
  if (!part.type.startsWith('image/') || !(part.type in MEDIA)) refuse(400, 'error.imageOnly')
  if (!isOf('image', part.bytes)) refuse(400, 'auth.err.badImage')
  return keepFile(service, part.bytes, part.type)
}
