import { create } from 'zustand'
import { foreground } from '@/platform/device/foreground'
import { callSound } from '@/platform/sound/callSound'
import { files } from '@/platform/storage/files'
import { onOtherWrite } from '@/platform/storage/otherWrites'
import { migratePrefs, type Prefs, serializePrefs } from './prefsRules'
import { parseJson, recordOrNull } from './unknownValues'

const FILE = 'tavik-prefs.json'
const WRITE_DELAY_MS = 400

/** Chosen here and not written yet; the rest of the file may be another window's. */
let unwritten: Partial<Prefs> = {}

const chosen = () => migratePrefs({ ...recordOrNull(parseJson(files.read(FILE))), ...unwritten })

export const usePrefs = create<Prefs>(chosen)
onOtherWrite(FILE, () => usePrefs.setState(chosen()))

export const getPrefs = (): Prefs => usePrefs.getState()

let writeTimer: ReturnType<typeof setTimeout> | undefined

export function setPrefs(patch: Partial<Prefs>): void {
  usePrefs.setState(migratePrefs({ ...getPrefs(), ...patch }))
  unwritten = { ...unwritten, ...patch }
  clearTimeout(writeTimer)
  writeTimer = setTimeout(write, WRITE_DELAY_MS)
}

function write(): void {
  clearTimeout(writeTimer)
  writeTimer = undefined
  if (files.write(FILE, serializePrefs(chosen()))) unwritten = {}
}

// The app may end before the time is over.
foreground.listen((isActive) => {
  if (!isActive && writeTimer) write()
})

function tellMicrophone(prefs: Prefs): void {
  const { echoCancellation, noiseSuppression, autoGainControl } = prefs
  callSound.setVadThreshold(prefs.vadThresholdDb)
  callSound.setProcessing(echoCancellation, noiseSuppression, autoGainControl)
}

const MICROPHONE = ['vadThresholdDb', 'echoCancellation', 'noiseSuppression', 'autoGainControl'] as const

usePrefs.subscribe((prefs, before) => {
  if (MICROPHONE.some((name) => prefs[name] !== before[name])) tellMicrophone(prefs)
})
setTimeout(() => tellMicrophone(getPrefs()))
