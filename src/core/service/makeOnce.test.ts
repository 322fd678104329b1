import { expect, it } from 'vitest'
import { ApiError, networkError } from './apiError'
import { makeOnce } from './makeOnce'

it('makes nothing twice of which only the answer was lost', async () => {
  const made = [{ id: 1, name: 'Trip' }]
  /** Answers that get lost on their way. */
  const line = { loses: [] as string[] }
  async function answer<Value>(question: string, value: Value): Promise<Value> {
    if (line.loses.includes(question)) throw networkError()
    return value
  }
  const make = (refusal?: Error) =>
    makeOnce('group Trip', {
      async ask() {
        if (refusal) throw refusal
        made.push({ id: made.length + 1, name: 'Trip' })
        return answer('make', made.at(-1)!)
      },
      isAlike: ({ name }) => name === 'Trip',
      held: [...made],
      look: () => answer('look', [{ id: 9, name: 'Work' }, ...made]),
    })

  line.loses = ['make']
  expect(await make()).toMatchObject({ id: 2 })
  line.loses = ['make', 'look']
  await expect(make()).rejects.toThrow('network')
  line.loses = ['look']
  await expect(make()).rejects.toThrow('network')
  line.loses = []
  expect(await make()).toMatchObject({ id: 3 })
  expect(made).toHaveLength(3)

  await expect(make(new ApiError('full', 400))).rejects.toThrow('full')
  expect(await make()).toMatchObject({ id: 4 })
})
