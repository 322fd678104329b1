import { create } from 'zustand'

export type Lang = 'fa' | 'en'
export type LangPref = 'auto' | Lang

export interface LangState {
  pref: LangPref
  lang: Lang
}

/**
 * The current language. It stands apart from `language.ts`, which reads the device, so that texts can be
 * looked up where there is no device: in the local service and in tests.
 */
export const useLangStore = create<LangState>()(() => ({ pref: 'auto', lang: 'fa' }))

export const getLang = (): Lang => useLangStore.getState().lang

export const isFa = (): boolean => getLang() === 'fa'
