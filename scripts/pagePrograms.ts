import { writeFileSync } from 'node:fs'
import path from 'node:path'
import { build } from 'esbuild'
import { format, resolveConfig } from 'prettier'

const folder = path.resolve(import.meta.dirname, '../src/web-pages/page')
export const textsFile = path.join(folder, 'programTexts.ts')

/** The oldest web views that the app still meets. */
const TARGET = 'chrome80'

async function textOf(name: string): Promise<string> {
  const { outputFiles } = await build({
    entryPoints: [path.join(folder, `${name}.ts`)],
    bundle: true,
    minify: true,
    write: false,
    format: 'iife',
    globalName: 'program',
    target: TARGET,
    charset: 'ascii',
  })
  return outputFiles[0]!.text.trim()
}

/** The programs that run inside web pages, as the texts that the app hands over. */
export async function programTexts(): Promise<string> {
  const [page, boot] = await Promise.all(['pageProgram', 'bootProgram'].map(textOf))
  const text = `// Made by "npm run pages" from the programs beside it.

/** Defines \`program.install\`. */
export const PAGE_PROGRAM = ${JSON.stringify(page)}

/** Defines \`program.boot\`. */
export const BOOT_PROGRAM = ${JSON.stringify(boot)}
`
  return format(text, { ...(await resolveConfig(textsFile)), filepath: textsFile })
}

if (process.argv[1] === import.meta.filename)
  void programTexts().then((text) => writeFileSync(textsFile, text))
