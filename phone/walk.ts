import { bundleApp } from './bundle'
import { walkCalls } from './callWalk'
import { passes } from './passes'

// Usage: npm run phone:walk [-- --no-build] [seed] [rounds]

const [seed = 1, rounds = 20] = process.argv.slice(2).map(Number).filter(Number.isFinite)

async function main(): Promise<void> {
  bundleApp({ reuse: process.argv.includes('--no-build') })
  const isFine = await passes({
    name: `${rounds} random rounds of calls from seed ${seed}`,
    run: (context) => walkCalls(context, { seed, rounds, delayMs: [300, 800] }),
  })
  process.exit(isFine ? 0 : 1)
}

void main()
