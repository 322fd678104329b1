import { PASSWORD } from './seed/people'
import { seedWorld } from './seed/seed'
import { startService } from './startService'

async function main(): Promise<void> {
  const { url } = await startService({ port: Number(process.env.PORT ?? 4600), seed: seedWorld })
  console.log(`Tavik service on ${url}
Sign in as sara, omid, mina, reza, emma or liam with the password ${PASSWORD}
Codes: 123456 is always taken here`)
}

void main()
