import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { BootRun } from './bootRun'
import { bootBox, bootMode, introOverBy } from './bootSplashRules'

const facts = { played: false, lottie: true, fromNotification: false, reduceMotion: false }

describe('the way a start is shown', () => {
  it.each([
    [{}, 'anim'],
    [{ reduceMotion: null }, 'wait'],
    [{ reduceMotion: true }, 'still'],
    [{ played: true, reduceMotion: null }, 'still'],
    [{ lottie: false, reduceMotion: null }, 'still'],
    [{ fromNotification: true, reduceMotion: null }, 'still'],
  ])('%j gives %s', (known, mode) => {
    expect(bootMode({ ...facts, ...known })).toBe(mode)
  })

  it('draws the animated cat as wide as the one of the native image', () => {
    const { width, height } = bootBox()
    expect((width / 800) * 285.7).toBeCloseTo(174 * 0.62)
    expect([width, height]).toEqual([expect.closeTo(302.08, 1), expect.closeTo(181.25, 1)])
    expect(introOverBy(1000)).toBeCloseTo(4053.33, 1)
  })
})

describe('an animated start', () => {
  let seen: string[]
  let run: BootRun

  beforeEach(() => {
    vi.useFakeTimers()
    seen = []
    const note = (what: string) => () => void seen.push(what)
    run = new BootRun({
      hideNativeSplash: note('native splash hidden'),
      play: (from, to) => void seen.push(`${from}-${to}`),
      startSound: note('sound'),
      stopSound: note('silence'),
      leave: note('leave'),
      giveUp: note('give up'),
    })
  })
  afterEach(() => vi.useRealTimers())

  it('plays the intro in full although the app was ready before, then leaves for good', () => {
    run.setReady()
    run.loaded()
    expect(seen).toEqual(['native splash hidden'])
    vi.advanceTimersByTime(220)
    run.finished()
    run.finished()
    vi.runAllTimers()
    expect(seen).toEqual(['native splash hidden', 'sound', '0-110', 'leave'])
  })

  it('repeats the loop until the app is ready and leaves in the middle of it', () => {
    run.loaded()
    vi.advanceTimersByTime(220)
    run.finished()
    run.finished()
    run.setReady()
    expect(seen.slice(3)).toEqual(['110-290', '110-290', 'leave'])
  })

  it('does not wait for ever for the end of the intro', () => {
    run.loaded()
    run.setReady()
    vi.advanceTimersByTime(3052)
    expect(seen).not.toContain('leave')
    vi.advanceTimersByTime(2)
    expect(seen.at(-1)).toBe('leave')
  })

  it('gives up once when the animation is late, and takes no late load', () => {
    vi.advanceTimersByTime(4000)
    run.failed()
    run.loaded()
    run.setReady()
    vi.runAllTimers()
    expect(seen).toEqual(['give up'])
  })

  it('leaves when the animation breaks after it was shown', () => {
    run.loaded()
    run.setReady()
    run.failed()
    vi.runAllTimers()
    expect(seen).toEqual(['native splash hidden', 'leave'])
  })

  it('falls silent only when the app goes away during the intro', () => {
    run.loaded()
    run.background()
    vi.advanceTimersByTime(220)
    run.background()
    run.finished()
    run.background()
    expect(seen.filter((what) => what === 'silence')).toHaveLength(1)
  })
})
