import { readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { LottiePlayer } from 'lottie-web'
import { type Browser, chromium, type Page } from 'playwright-core'
import { CAT_D } from '../../src/auth/mascot/mascotArt'
import { bootBox, SPLASH_IMAGE_DP } from '../../src/ui/opening/bootSplashRules'
import { colors } from '../../src/ui/theme'

const assets = new URL('../../assets/', import.meta.url)
const logo = readFileSync(new URL('logo.json', assets), 'utf8')
const player = require.resolve('lottie-web/build/player/lottie_light.js')

/** The animation's first frame, on a square of which the cat takes the same share as on the native splash. */
async function drawCat(page: Page, size: number, zoom: number): Promise<void> {
  const box = bootBox(size * zoom)
  await page.addScriptTag({ path: player })
  await page.evaluate(
    ({ logo, width, height }) => {
      const cat = document.createElement('div')
      cat.style.cssText = `position:absolute;left:50%;top:50%;translate:-50% -50%;width:${width}px;height:${height}px`
      document.body.append(cat)
      const { lottie } = globalThis as unknown as { lottie: LottiePlayer }
      lottie.loadAnimation({
        container: cat,
        renderer: 'svg',
        autoplay: false,
        animationData: JSON.parse(logo),
      })
    },
    { logo, ...box },
  )
  await page.waitForSelector('svg')
}

const backdrop = `radial-gradient(circle at 50% 35%, #6f5cff, ${colors.indigo} 40%, ${colors.indigoDeep} 110%)`

interface Picture {
  file: string
  size: number
  /** The cat's size against the one on the native splash; none draws no cat. */
  cat?: number
  background?: string
  body?: string
}

const silhouette = (share: number) =>
  `<svg viewBox="200 197 850 850" style="position:absolute;inset:${(1 - share) * 50}%">
    <path d="${CAT_D}" fill="#fff" fill-rule="evenodd"/></svg>`

const PICTURES: Picture[] = [
  { file: 'splash.png', size: SPLASH_IMAGE_DP * 4, cat: 1 },
  { file: 'icons/icon.png', size: 1024, cat: 1.08, background: backdrop },
  { file: 'icons/adaptive-front.png', size: 1024, cat: 0.76 },
  { file: 'icons/adaptive-back.png', size: 1024, background: backdrop },
  { file: 'icons/adaptive-plain.png', size: 1024, body: silhouette(0.5) },
  { file: 'icons/favicon.png', size: 96, cat: 1.5 },
]

async function drawPicture(
  browser: Browser,
  { file, size, cat, background = 'transparent', body = '' }: Picture,
) {
  const page = await browser.newPage({ viewport: { width: size, height: size } })
  await page.setContent(
    `<body style="margin:0;height:100vh;overflow:hidden;background:${background}">${body}</body>`,
  )
  if (cat) await drawCat(page, size, cat)
  await page.screenshot({ path: fileURLToPath(new URL(file, assets)), omitBackground: true })
  await page.close()
}

const SPACE_PX = 224

/** A picture as a small WebP file. */
async function pack(page: Page, source: URL, width: number, target: URL, height = width) {
  const type = source.pathname.endsWith('.svg') ? 'svg+xml' : 'png'
  const webp = await page.evaluate(
    async ({ address, width, height }) => {
      const picture = new Image(width, height)
      picture.src = address
      await picture.decode()
      const canvas = Object.assign(document.createElement('canvas'), { width, height })
      canvas.getContext('2d')?.drawImage(picture, 0, 0, width, height)
      return canvas.toDataURL('image/webp', 0.92)
    },
    { address: `data:image/${type};base64,${readFileSync(source, 'base64')}`, width, height },
  )
  writeFileSync(target, Buffer.from(webp.split(',')[1] ?? '', 'base64'))
}

async function main() {
  const browser = await chromium.launch({ executablePath: '/usr/bin/chromium' })
  for (const picture of PICTURES) await drawPicture(browser, picture)
  const page = await browser.newPage()
  for (const name of ['video_game', 'rocket', 'headphone', 'party_popper'])
    await pack(
      page,
      new URL(`space/${name}.svg`, import.meta.url),
      SPACE_PX,
      new URL(`auth/${name}.webp`, assets),
    )
  await pack(page, new URL('world/camp.svg', import.meta.url), 1040, new URL('world/camp.webp', assets), 176)
  const splash = new URL('splash.png', assets)
  await pack(page, splash, SPLASH_IMAGE_DP * 2, new URL('../public/splash.webp', assets))
  await browser.close()
}

void main()
