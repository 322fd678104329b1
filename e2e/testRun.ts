import { readdirSync } from 'node:fs'
import path from 'node:path'
import { pathToFileURL } from 'node:url'

/** The words after a script's name, without its options. */
const words = process.argv.slice(2).filter((word) => !word.startsWith('--'))

/** The `tests` of all files in the folder with this ending, as far as the script was asked for them. */
export async function plannedTests<Test extends { name: string }>(
  folder: string,
  ending: string,
): Promise<Test[]> {
  const files = readdirSync(folder).filter((name) => name.endsWith(ending))
  const planned = await Promise.all(
    files.map(async (file) => {
      const { tests } = (await import(pathToFileURL(path.join(folder, file)).href)) as { tests: Test[] }
      return tests.map((test) => ({ ...test, name: `${file}: ${test.name}` }))
    }),
  )
  return planned.flat().filter(({ name }) => words.every((word) => name.includes(word)))
}

/** Gives those that failed. */
async function runSome<Test>(
  tests: readonly Test[],
  atOnce: number,
  passes: (test: Test) => Promise<boolean>,
): Promise<Test[]> {
  const waiting = [...tests]
  const failed: Test[] = []
  const worker = async () => {
    for (let test = waiting.shift(); test; test = waiting.shift()) {
      if (!(await passes(test))) failed.push(test)
    }
  }
  await Promise.all(Array.from({ length: atOnce }, worker))
  return failed
}

/** Gives the script's exit code. */
export async function runTests<Test>(
  tests: readonly Test[],
  atOnce: number,
  passes: (test: Test) => Promise<boolean>,
): Promise<number> {
  const doubtful = await runSome(tests, atOnce, passes)
  // Beside others a test may run out of time; alone it has no excuse.
  if (doubtful.length) console.log(`${doubtful.length} failed; each once more, alone`)
  const failed = await runSome(doubtful, 1, passes)
  console.log(`${tests.length - failed.length} passed, ${failed.length} failed`)
  return failed.length || !tests.length ? 1 : 0
}
