import { create } from 'zustand'
import { callSound } from '@/platform/sound/callSound'
import { files } from '@/platform/storage/files'
import { onOtherWrite } from '@/platform/storage/otherWrites'
import { migratePrefs, type Prefs, serializePrefs } from './prefsRules'
import { parseJson } from './unknownValues'

const FILE = 'tavik-prefs.json'
const WRITE_DELAY_MS = 400

const stored = () => migratePrefs(parseJson(files.read(FILE)))

export const usePrefs = create<Prefs>(stored)
onOtherWrite(FILE, () => usePrefs.setState(stored()))

export const getPrefs = (): Prefs => usePrefs.getState()

let writeTimer: ReturnType<typeof setTimeout> | undefined

export function setPrefs(patch: Partial<Prefs>): void {
  usePrefs.setState(migratePrefs({ ...getPrefs(), ...patch }))
  clearTimeout(writeTimer)
  writeTimer = setTimeout(() => files.write(FILE, serializePrefs(getPrefs())), WRITE_DELAY_MS)
}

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
