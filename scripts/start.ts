import { type ChildProcess, spawn } from 'node:child_process'
import { createServer } from 'node:net'
import path from 'node:path'

const APP_PORT = Number(process.env.APP_PORT ?? 8090)
const SERVICE_PORT = Number(process.env.SERVICE_PORT ?? 4600)
// The same host for both: a browser that guards its storage keeps the frames of another one from theirs.
const APP_URL = `http://localhost:${APP_PORT}`
const SERVICE_URL = `http://localhost:${SERVICE_PORT}`
const root = path.resolve(import.meta.dirname, '..')

const running: ChildProcess[] = []
let ending = false

function end(code: number): void {
  if (ending) return
  ending = true
  process.exitCode = code
  for (const child of running) child.kill()
}

function isFree(port: number): Promise<boolean> {
  return new Promise((resolve) => {
    const probe = createServer()
    probe.once('error', () => resolve(false))
    probe.listen(port, '127.0.0.1', () => probe.close(() => resolve(true)))
  })
}

/** Runs a Node program; when one of them ends, the other has no use. */
function run(name: string, args: string[], env: Record<string, string>): ChildProcess {
  const child = spawn(process.execPath, args, {
    cwd: root,
    env: { ...process.env, ...env },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  child.once('exit', (code) => {
    if (!ending) console.error(`${name} has ended (${code ?? 'killed'}).`)
    end(code ?? 1)
  })
  running.push(child)
  return child
}

/** The first output of the service: its address and who can sign in. */
function startService(): Promise<string> {
  const child = run('The local service', ['--import', 'tsx', 'service/main.ts'], {
    PORT: String(SERVICE_PORT),
  })
  return new Promise((resolve) =>
    child.stdout?.once('data', (text) => {
      resolve(String(text).trim())
      child.stdout?.pipe(process.stdout)
    }),
  )
}

async function startApp(): Promise<void> {
  const cli = 'node_modules/expo/bin/cli'
  const child = run(
    'The app server',
    [cli, 'start', '--web', '--port', String(APP_PORT), '--host', 'localhost'],
    {
      EXPO_OFFLINE: '1',
      EXPO_NO_TELEMETRY: '1',
      TAVIK_SERVER_URL: SERVICE_URL,
    },
  )
  child.stdout?.pipe(process.stdout)
  while (!ending) {
    const ready = await fetch(APP_URL).then(
      (reply) => reply.ok,
      () => false,
    )
    if (ready) return
    await new Promise((resolve) => setTimeout(resolve, 300))
  }
}

async function main(): Promise<void> {
  for (const port of [SERVICE_PORT, APP_PORT]) {
    if (await isFree(port)) continue
    console.error(
      `Port ${port} is taken. Stop the program that uses it (perhaps another "npm start"), then try again.`,
    )
    process.exitCode = 1
    return
  }
  process.once('SIGINT', () => end(0))
  process.once('SIGTERM', () => end(0))
  const [accounts] = await Promise.all([startService(), startApp()])
  if (!ending)
    console.log(
      `\nTavik is at ${APP_URL} (the first visit takes a few seconds)\n${accounts}\nCtrl+C ends both.\n`,
    )
}

void main()
