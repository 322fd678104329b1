/*
 * Turns tables of handlers into Express routes. One shared wrapper logs the request, reads it into
 * a visit, runs the handler and sends the result as JSON, or the status and body of a Refusal
 * thrown on the way. Signed-in routes first go through the token lookup and the gate check, which
 * add the account and session to the visit. The token lookup is exported, so socket handshakes
 * follow the same rules.
 */
import type { Request, Response, Router } from 'express'
import { gateOf } from '../accounts/gates'
import { deviceOf, SIGN_IN_NEEDED, TOKEN_INVALID, type DeviceKind, type Session } from '../accounts/sessions'
import { partOf, type UploadedPart } from '../files/uploadedPart'
import { Fields } from './fields'
import { Refusal, refuse, refuseCode } from './refusal'
import type { Service } from './service'
import type { Account } from './world'

/** A request to a route that needs no account. */
export interface Visit {
  params: Fields
  query: Fields
  body: Fields
  device: DeviceKind
  ip: string
  part: UploadedPart | null
}

export interface Call extends Visit {
  me: Account
  session: Session
}

/** Handlers by method and path: "GET /chats/:id/messages". What they return is the answer. */
export type Routes = Record<string, (call: Call) => unknown>
export type OpenRoutes = Record<string, (visit: Visit) => unknown>

/**
 * The sign-in check runs inside the function given to mount, so its refusals are answered the same
 * way as the handler's own.
 */
export function mountRoutes(router: Router, service: Service, routes: Routes): void {
  for (const [name, handler] of Object.entries(routes)) {
    mount(router, service, name, (visit, request) =>
      handler({ ...visit, ...signedIn(service, request, name) }),
    )
  }
}

export function mountOpenRoutes(router: Router, service: Service, routes: OpenRoutes): void {
  for (const [name, handler] of Object.entries(routes)) mount(router, service, name, handler)
}

/**
 * Null when the header is absent or of another form: "Bearer abc" gives "abc", "bearer abc" gives
 * null.
 */
export function tokenOf(request: Request): string | null {
  return /^Bearer (.+)$/.exec(request.headers.authorization ?? '')?.[1] ?? null
}

/** The account behind a token, or the refusal that signs the app out. */
export function accountBehind(service: Service, token: string | null): { me: Account; session: Session } {
  if (token === null) throw new Refusal(401, { error: SIGN_IN_NEEDED })
  const session = service.sessions.find(token)
  const me = session && service.world.accounts.get(session.userId)
  // A session whose account is gone from the world counts as an invalid token too.
  if (!session || !me) throw new Refusal(401, { error: TOKEN_INVALID })
  if (me.state === 'banned') refuse(403, 'session.banned')
  return { me, session }
}

function signedIn(service: Service, request: Request, name: string): { me: Account; session: Session } {
  const found = accountBehind(service, tokenOf(request))
  const gate = gateOf(service, found.me)
  if (gate !== null && !openToGated(name)) refuseCode(gate, {}, 403)
  return found
}

function openToGated(name: string): boolean {
  // The leading space ties the match to the start of the path: "POST /auth/x" passes, "GET
  // /x/auth/y" does not.
  return / \/auth\//.test(name) || name === 'POST /push/unregister'
}

function mount(
  router: Router,
  service: Service,
  name: string,
  handler: (visit: Visit, request: Request) => unknown,
): void {
  const [method = '', path = ''] = name.split(' ')
  const route = router.route(path)
  const answer = async (request: Request, response: Response) => {
    const token = tokenOf(request)
    // Looked up for the log alone, so an unknown token gives null here instead of a refusal.
    const userId = token === null ? null : (service.sessions.find(token)?.userId ?? null)
    service.log.add('request', name, userId, request.body)
    const prepared = service.faults.answerFor(name)
    // A prepared answer takes the handler's place: the handler does not run and changes nothing.
    if (prepared) {
      response.status(prepared.status ?? 500).json(prepared.body ?? {})
      return
    }
    const { status, body } = await run(() => handler(visitOf(request), request))
    service.faults.pass(name, () => {
      if (!response.headersSent) response.status(status).json(body)
    })
  }
  if (method === 'GET') route.get(answer)
  else if (method === 'POST') route.post(answer)
  else if (method === 'PUT') route.put(answer)
  else if (method === 'PATCH') route.patch(answer)
  else route.delete(answer)
}

async function run(handler: () => unknown): Promise<{ status: number; body: unknown }> {
  try {
    // A handler that returns nothing is answered with { ok: true }.
    return { status: 200, body: (await handler()) ?? { ok: true } }
  } catch (error) {
    if (error instanceof Refusal) return { status: error.status, body: error.body }
    console.error(error)
    // refuse throws, and the inner run turns that into the status and body of a 500.
    return run(() => refuse(500, 'auth.err.server'))
  }
}

function visitOf(request: Request): Visit {
  return {
    params: new Fields(request.params),
    query: new Fields(request.query),
    body: new Fields(request.body),
    device: deviceOf(request.headers['user-agent']),
    ip: request.ip ?? '',
    part: partOf(request),
  }
}
