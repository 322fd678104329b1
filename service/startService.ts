import { createServer } from 'node:http'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import express, { type NextFunction, type Request, type Response } from 'express'
import { Server as SocketServer } from 'socket.io'
import { absentEvents, absentRoutes } from './absentFeatures'
import { accountRoutes } from './accountRoutes'
import { chatEvents } from './chatEvents'
import { chatRoutes } from './chatRoutes'
import { Clock } from './clock'
import { contactRoutes } from './contactRoutes'
import { Codes } from './codes'
import { createControl, testRoutes, type Control } from './control'
import { Faults } from './faults'
import { feedbackRoutes } from './feedbackRoutes'
import { groupRoutes } from './groupRoutes'
import { Live } from './live'
import { Log } from './log'
import { moderationRoutes } from './moderationRoutes'
import { defaultOptions } from './options'
import { allowApp, isLocalOrigin } from './origins'
import { ownContactRoutes } from './ownContactRoutes'
import { peopleRoutes } from './peopleRoutes'
import { roomEvents } from './roomEvents'
import { roomRoutes } from './roomRoutes'
import { mountOpenRoutes, mountRoutes } from './routes'
import { securityRoutes } from './securityRoutes'
import { sentence } from './sentences'
import { serverLayoutRoutes } from './serverLayoutRoutes'
import { serverRoutes } from './serverRoutes'
import type { Service } from './service'
import { Sessions } from './sessions'
import { signInRoutes } from './signInRoutes'
import { signUpRoutes } from './signUpRoutes'
import { listenToSockets, type Doorman } from './sockets'
import { Tickets } from './tickets'
import { Tries } from './tries'
import { receiveUploads, serveFiles, uploadRoutes } from './uploads'
import { emptyWorld } from './world'

export interface StartOptions {
  /** 0 takes any free port. */
  port: number
  /** Fills the empty world, at the start and at each reset. */
  seed: (service: Service) => void
}

export interface RunningService {
  url: string
  control: Control
  close: () => Promise<void>
}

/** Starts the whole service on this machine's own address. */
export async function startService({ port, seed }: StartOptions): Promise<RunningService> {
  const app = express()
  const server = createServer(app)
  const io = new SocketServer(server, {
    cors: { origin: (origin, allow) => allow(null, isLocalOrigin(origin)) },
    // Browsers ask no permission for a socket, so its origin is checked here.
    allowRequest: ({ headers }, allow) => allow(null, isLocalOrigin(headers.origin)),
    maxHttpBufferSize: 4_000_000,
  })
  const service = createService(io)
  const doorman: Doorman = { refuseNext: null }
  const events = { ...chatEvents(service), ...roomEvents(service), ...absentEvents }
  const control = createControl({ io, service, events, doorman, seed })
  seed(service)

  const api = express.Router()
  receiveUploads(api, service)
  mountOpenRoutes(api, service, { ...signInRoutes(service), ...signUpRoutes(service) })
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
    ...feedbackRoutes(service),
    ...uploadRoutes(service),
    ...absentRoutes(service),
  })

  app.disable('x-powered-by')
  app.use(allowApp)
  app.use(express.json({ limit: '5mb' }))
  app.use('/test', testRoutes(control))
  app.use('/uploads', serveFiles(service))
  app.use('/api', api, (_request, response) => void response.status(404).json({}))
  app.use(badBody)

  listenToSockets(io, service, events, doorman)

  await new Promise<void>((resolve, reject) => {
    server.once('error', reject)
    server.listen(port, '127.0.0.1', resolve)
  })
  const address = server.address()
  const ownPort = typeof address === 'object' && address ? address.port : port
  return {
    url: `http://127.0.0.1:${ownPort}`,
    control,
    close: async () => {
      await io.close()
      rmSync(service.filesFolder, { recursive: true, force: true })
    },
  }
}

function createService(io: SocketServer): Service {
  const clock = new Clock()
  const faults = new Faults()
  const service: Service = {
    world: emptyWorld(),
    options: defaultOptions(),
    clock,
    sessions: new Sessions(clock, () => service.options),
    live: new Live(io, faults),
    codes: new Codes(clock, () => service.options),
    tickets: new Tickets(clock),
    tries: new Tries(clock),
    faults,
    log: new Log(clock),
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
