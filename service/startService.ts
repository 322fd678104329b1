import { mkdtempSync, rmSync } from 'node:fs'
import { createServer, type Server as HttpServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import path from 'node:path'
import express, { type NextFunction, type Request, type Response } from 'express'
import { Server as SocketServer } from 'socket.io'
import { absentRoutes } from './absentFeatures'
import { accountRoutes } from './accounts/accountRoutes'
import { Codes } from './accounts/codes'
import { ownContactRoutes } from './accounts/ownContactRoutes'
import { securityRoutes } from './accounts/securityRoutes'
import { Sessions } from './accounts/sessions'
import { signInRoutes } from './accounts/signInRoutes'
import { signUpRoutes } from './accounts/signUpRoutes'
import { Tickets } from './accounts/tickets'
import { Clock } from './base/clock'
import { Faults } from './base/faults'
import { Live } from './base/live'
import { Log } from './base/log'
import { defaultOptions } from './base/options'
import { allowApp, isLocalOrigin } from './base/origins'
import { mountOpenRoutes, mountRoutes } from './base/routes'
import { sentence } from './base/sentences'
import type { Service } from './base/service'
import { listenToSockets, type Doorman } from './base/sockets'
import { Tries } from './base/tries'
import { emptyWorld } from './base/world'
import { botEvents, botRoutes } from './bots/botEvents'
import { callEvents } from './calls/callEvents'
import { frameEvents } from './calls/frameEvents'
import { pictureEvents } from './calls/pictureEvents'
import { chatEvents } from './chats/chatEvents'
import { chatRoutes } from './chats/chatRoutes'
import { groupRoutes } from './chats/groupRoutes'
import { createControl, testRoutes, type Control } from './control'
import { gifRoutes } from './files/gifs'
import { receiveUploads, serveFiles, uploadRoutes } from './files/uploads'
import { LiveKit } from './livekit/liveKit'
import { gameEvents } from './pages/gameEvents'
import { pageFiles } from './pages/pageFiles'
import { bankPages, shopRoutes } from './pages/shopRoutes'
import { worldEvents } from './pages/worldEvents'
import { contactRoutes } from './people/contactRoutes'
import { feedbackRoutes } from './people/feedbackRoutes'
import { peopleRoutes } from './people/peopleRoutes'
import { releaseRoutes } from './releaseRoutes'
import { seedWorld } from './seed/seed'
import { moderationRoutes } from './servers/moderationRoutes'
import { roomEvents } from './servers/roomEvents'
import { roomRoutes } from './servers/roomRoutes'
import { serverLayoutRoutes } from './servers/serverLayoutRoutes'
import { serverRoutes } from './servers/serverRoutes'
import { voiceEvents } from './servers/voiceEvents'

interface ServiceOptions {
  /** Fills the empty world, at the start and at each reset; the demo world when left out. */
  seed?: (service: Service) => void
  /** Hears every one-time code and where it went. */
  onCode?: (code: string, way: string) => void
}

interface StartOptions extends ServiceOptions {
  /** 0 takes any free port. */
  port: number
}

export interface RunningService {
  url: string
  control: Control
  service: Service
  close: () => Promise<void>
}

/** Starts the whole service on this machine's own address. */
export async function startService({ port, ...options }: StartOptions): Promise<RunningService> {
  const server = createServer()
  const io = new SocketServer(server, {
    cors: { origin: (origin, allow) => allow(null, isLocalOrigin(origin)) },
    // Browsers ask no permission for a socket, so its origin is checked here.
    allowRequest: ({ headers }, allow) => allow(null, isLocalOrigin(headers.origin)),
    maxHttpBufferSize: 4_000_000,
  })
  const { app, service, control } = createService(io, server, options)
  server.on('request', app)
  service.liveKit.listen(server)

  await new Promise<void>((resolve, reject) => {
    server.once('error', reject)
    server.listen(port, '127.0.0.1', resolve)
  })
  return {
    url: `http://127.0.0.1:${portOf(server)}`,
    control,
    service,
    close: async () => {
      // A connection that a test froze would never end by itself.
      for (const socket of io.of('/').sockets.values()) socket.conn.request.socket.destroy()
      service.liveKit.close()
      await io.close()
      rmSync(service.filesFolder, { recursive: true, force: true })
    },
  }
}

/** The whole service behind these sockets. `app` answers its requests, whoever brings them. */
export function createService(
  io: SocketServer,
  server: HttpServer,
  { seed = seedWorld, onCode }: ServiceOptions,
) {
  const service = emptyService(io, server, onCode)
  const doorman: Doorman = { refuseNext: null }
  const events = {
    ...chatEvents(service),
    ...roomEvents(service),
    ...voiceEvents(service),
    ...botEvents(service),
    ...callEvents(service),
    ...frameEvents(service),
    ...pictureEvents(service),
    ...gameEvents(service),
    ...worldEvents(service),
  }
  const control = createControl({ io, service, events, doorman, seed })
  seed(service)

  const api = express.Router()
  receiveUploads(api, service)
  mountOpenRoutes(api, service, {
    ...signInRoutes(service),
    ...signUpRoutes(service),
    ...releaseRoutes(service),
  })
  mountRoutes(api, service, {
    ...accountRoutes(service),
    ...securityRoutes(service),
    ...ownContactRoutes(service),
    ...peopleRoutes(service),
    ...contactRoutes(service),
    ...groupRoutes(service),
    ...chatRoutes(service),
    ...serverRoutes(service),
    ...serverLayoutRoutes(service),
    ...moderationRoutes(service),
    ...roomRoutes(service),
    ...botRoutes(service),
    ...feedbackRoutes(service),
    ...uploadRoutes(service),
    ...shopRoutes(service),
    ...gifRoutes(service),
    ...absentRoutes(),
  })

  const app = express()
  app.disable('x-powered-by')
  app.use(allowApp)
  app.use(express.json({ limit: '5mb' }))
  app.use('/test', testRoutes(control))
  app.use('/uploads', serveFiles(service))
  app.use(pageFiles(), bankPages(service))
  app.use('/api', api, (_request, response) => void response.status(404).json({}))
  app.use(badBody)

  listenToSockets(io, service, events, doorman)
  return { app, service, control }
}

const portOf = (server: HttpServer) => (server.address() as AddressInfo).port

function emptyService(io: SocketServer, server: HttpServer, onCode: ServiceOptions['onCode']): Service {
  const clock = new Clock()
  const faults = new Faults()
  const service: Service = {
    world: emptyWorld(),
    options: defaultOptions(),
    clock,
    sessions: new Sessions(clock, () => service.options),
    live: new Live(io, faults),
    liveKit: new LiveKit(),
    codes: new Codes(clock, () => service.options, onCode),
    tickets: new Tickets(clock),
    tries: new Tries(clock),
    faults,
    log: new Log(clock),
    bankUrl: () => `http://localhost:${portOf(server)}`,
    filesFolder: mkdtempSync(path.join(tmpdir(), 'tavik-files-')),
    promisedFiles: new Map(),
  }
  return service
}

/** A body that is no JSON is the client's mistake; Express would answer with a page. */
function badBody(error: unknown, _request: Request, response: Response, next: NextFunction): void {
  if (response.headersSent) next(error)
  else response.status(400).json({ error: sentence('auth.err.badRequest') })
}
