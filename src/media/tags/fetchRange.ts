/*
 * Asks for one byte range of a file and answers with the bytes and the file's full size. Every
 * failure becomes null and the promise does not reject, so a caller has one case to handle.
 */
import type { FetchRange } from './readMp3Tags'

const TIMEOUT_MS = 15_000

/** By XMLHttpRequest: it can stop at the headers, before a server that knows no ranges sends the whole file. */
export const fetchRange: FetchRange = (url, range) =>
  new Promise((resolve) => {
    try {
      const request = new XMLHttpRequest()
      request.open('GET', url)
      request.responseType = 'arraybuffer'
      request.timeout = TIMEOUT_MS
      request.setRequestHeader('Range', range)
      request.onreadystatechange = () => {
        if (request.readyState !== XMLHttpRequest.HEADERS_RECEIVED || request.status === 206) return
        resolve(null)
        // Aborting may call `onabort`, but the promise is settled by then and ignores it.
        request.abort()
      }
      request.onload = () => {
        if (request.status !== 206 || !(request.response instanceof ArrayBuffer)) return resolve(null)
        // "bytes 0-16383/500000" gives 500000; an unknown size, written as "*", gives null.
        const total = /\/(\d+)$/.exec(request.getResponseHeader('content-range') ?? '')?.[1]
        resolve({ bytes: new Uint8Array(request.response), total: total ? Number(total) : null })
      }
      request.onerror = request.ontimeout = request.onabort = () => resolve(null)
      request.send()
    } catch {
      resolve(null)
    }
  })
