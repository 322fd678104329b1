import type { NextFunction, Request, Response } from 'express'

const LOCAL = /^https?:\/\/(?:localhost|127\.0\.0\.1|\[::1\])(?::\d+)?$/

/** Only pages of this machine may talk to the service. */
export function isLocalOrigin(origin: string | undefined): boolean {
  return origin === undefined || LOCAL.test(origin)
}

/** Lets the app's web build, which runs on another origin, use REST, uploads and files. */
export function allowApp(request: Request, response: Response, next: NextFunction): void {
  const { origin } = request.headers
  if (!isLocalOrigin(origin)) {
    response.status(403).end()
    return
  }
  response.set({
    'Access-Control-Allow-Origin': origin ?? '*',
    'Access-Control-Allow-Methods': 'GET, POST, PUT, PATCH, DELETE',
    'Access-Control-Allow-Headers': 'Authorization, Content-Type, Range, X-Tavik-Device',
    'Access-Control-Expose-Headers': 'Content-Range',
    'Access-Control-Max-Age': '600',
    Vary: 'Origin',
  })
  if (request.method === 'OPTIONS') response.status(204).end()
  else next()
}
