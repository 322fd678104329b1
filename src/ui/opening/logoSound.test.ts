import { beforeEach, describe, expect, it, vi } from 'vitest'

const phone = vi.hoisted(() => ({
  on: true,
  stored: null as string | null,
  heard: true,
  calls: [] as string[],
}))

vi.mock('@/core/prefs', () => ({ getPrefs: () => ({ logoSound: phone.on }) }))
vi.mock('@/platform/storage/files', () => ({
  files: {
    read: () => {
      phone.calls.push('read')
      return phone.stored
    },
    write: (_: string, text: string) => {
      phone.stored = text
      return true
    },
  },
}))
vi.mock('@/platform/sound/logoSounds', () => ({
  logoSoundPrepare: (name: string) => {
    phone.calls.push(name)
    return true
  },
  logoSoundStart: async () => phone.heard,
  logoSoundStop: () => phone.calls.push('stop'),
}))

const { prepareLogoSound } = await import('./logoSound')
const { nextLogoSound } = await import('./logoSoundRules')

beforeEach(() => Object.assign(phone, { on: true, stored: null, heard: true, calls: [] }))

describe('the order of the sounds', () => {
  it('plays each sound once a round and never one twice in a row', () => {
    let text: string | null = null
    const heard: string[] = []
    for (let i = 0; i < 300; i += 1) {
      const next = nextLogoSound(text, Math.random)
      heard.push(next.name)
      text = next.commit
    }
    for (let i = 0; i < heard.length; i += 3) expect(new Set(heard.slice(i, i + 3)).size).toBe(3)
    expect(heard.some((name, i) => name === heard[i + 1])).toBe(false)
  })

  it('ends its search for another first sound when the dice always fall the same', () => {
    const first = nextLogoSound(null, () => 0.99).name
    const again = nextLogoSound(JSON.stringify({ round: [], last: first }), () => 0.99)
    expect(again.name).not.toBe(first)
    expect(JSON.parse(again.commit).round).toHaveLength(2)
  })

  it.each(['', 'boing', '[]', '7', 'null', '{"round":"boing","last":4}'])('starts afresh from %j', (text) => {
    expect(JSON.parse(nextLogoSound(text, () => 0).commit).round).toHaveLength(2)
  })

  it('passes over a stored name that is no sound', () => {
    expect(nextLogoSound('{"round":["moo","bloop","boing"],"last":"kalimba"}', () => 0)).toEqual({
      name: 'bloop',
      commit: '{"round":["boing"],"last":"bloop"}',
    })
  })
})

describe('the handle', () => {
  const settled = () => new Promise((done) => setTimeout(done))

  it('moves the round on only when the sound was heard', async () => {
    phone.heard = false
    prepareLogoSound()?.start()
    await settled()
    expect(phone.stored).toBeNull()
    phone.heard = true
    prepareLogoSound()?.start()
    await settled()
    expect(JSON.parse(phone.stored ?? '').round).toHaveLength(2)
  })

  it('drops an unstarted sound once and lets a started one play on', () => {
    const unheard = prepareLogoSound()
    unheard?.release()
    unheard?.stop()
    expect(phone.calls.filter((call) => call === 'stop')).toHaveLength(1)
    const heard = prepareLogoSound()
    heard?.start()
    heard?.release()
    expect(phone.calls.filter((call) => call === 'stop')).toHaveLength(1)
  })

  it('touches nothing when the user wants silence', () => {
    phone.on = false
    expect(prepareLogoSound()).toBeNull()
    expect(phone.calls).toEqual([])
  })
})
