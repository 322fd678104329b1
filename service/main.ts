import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { PASSWORD } from './seed/people'
import { startService } from './startService'

async function main(): Promise<void> {
  const port = Number(process.env.PORT ?? 4600)
  const onCode = (code: string, way: string) => console.log(`Code ${code} by ${way}`)
  const { url, service, control, close } = await startService({ port, onCode })
  control.setOptions({ sms: true, email: true })
  // The world is new at each start, but nobody should have to sign in again for that.
  const kept = path.join(tmpdir(), `tavik-sessions-${process.getuid?.()}-${port}.json`)
  if (existsSync(kept)) service.sessions.restore(readFileSync(kept, 'utf8'))
  const end = () => {
    writeFileSync(kept, service.sessions.save(), { mode: 0o600 })
    void close().then(() => process.exit(0))
  }
  process.once('SIGINT', end)
  process.once('SIGTERM', end)
  console.log(`Tavik service on ${url}

Password of every account: ${PASSWORD}
  sara, omid, mina, reza, emma, liam   friends with chats and servers
  parisa   two-factor (recovery code khane-abrha)
  kaveh    temporary password
  nika     needs a number          yalda   has three days to add one
  dara     waits for approval
  arash    disabled                shirin  being deleted
Numbers: 0912 111 0001 (sara) to 0912 111 0006 (liam); any other one signs up
Codes appear here as they are sent; 123456 is always taken`)
}

void main()
