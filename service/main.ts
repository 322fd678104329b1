import { PASSWORD } from './seed/people'
import { startService } from './startService'

async function main(): Promise<void> {
  const { url, close } = await startService({ port: Number(process.env.PORT ?? 4600) })
  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    process.once(signal, () => void close().then(() => process.exit(0)))
  }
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
