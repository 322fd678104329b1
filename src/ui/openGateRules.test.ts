import { expect, test } from 'vitest'
import { makeOpenGates } from './openGateRules'

function task() {
  let settle = { done: () => {}, fail: (_: Error) => {} }
  const running = new Promise<void>((done, fail) => (settle = { done, fail }))
  let runs = 0
  return {
    run: () => {
      runs += 1
      return running
    },
    runs: () => runs,
    ...settle,
  }
}

test('a second tap opens nothing for 700 ms, however often it is tried', () => {
  const gates = makeOpenGates()
  expect([0, 500, 699, 700, 1399, 1400].map(gates.mayOpen)).toEqual([true, false, false, true, false, true])
})

test('a clock set back opens the gate', () => {
  const gates = makeOpenGates()
  gates.mayOpen(5000)
  expect(gates.mayOpen(4000)).toBe(true)
})

test('nothing opens while a task runs, whether it ends well or not', async () => {
  for (const end of ['done', 'fail'] as const) {
    const gates = makeOpenGates()
    const slow = task()
    const run = gates.run(0, slow.run)
    const refused = task()
    await gates.run(1000, refused.run)
    expect(refused.runs()).toBe(0)
    expect(gates.mayOpen(3000)).toBe(false)

    slow[end](new Error('no answer'))
    await run.catch(() => {})
    expect(gates.mayOpen(3100)).toBe(true)
  }
})

test('a task that hangs gives way after 8 s, and does not end the hold of the next', async () => {
  const gates = makeOpenGates()
  const hanging = task()
  const first = gates.run(0, hanging.run)
  expect(gates.mayOpen(7999)).toBe(false)

  const next = task()
  void gates.run(8000, next.run)
  expect(next.runs()).toBe(1)
  hanging.done()
  await first
  expect(gates.mayOpen(9000)).toBe(false)
})
