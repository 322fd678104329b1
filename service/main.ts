import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { PASSWORD } from './seed/people'
import { startService } from './startService'

async function main(): Promise<void> {
  const port = Number(process.env.PORT ?? 4600)
  const { url, sessions, close } = await startService({ port })
  // The world is new at each start, but nobody should have to sign in again for that.
  const kept = path.join(tmpdir(), `tavik-sessions-${port}.json`)
  if (existsSync(kept)) sessions.restore(readFileSync(kept, 'utf8'))
  const end = () => {
    writeFileSync(kept, sessions.save(), { mode: 0o600 })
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
Codes sent to a phone or chat: 123456 is always taken here`)
}

void main()
