/*
 * Makes one account for each name in a fixed list and returns them in list order, which the caller
 * relies on to pick people by place.
 */
import { createAccount } from '../accounts/newAccounts'
import type { Service } from '../base/service'
import type { Account } from '../base/world'
import { portrait } from './media'

/**
 * Order matters: playersTalk.ts names the first eight by position and seats others by slice, so
 * new names belong at the end.
 */
const NAMES: [username: string, displayName: string][] = [
  ['nilufar_s', 'نیلوفر سعادت'],
  ['kian_play', 'کیان'],
  ['tara.m', 'تارا مرادی'],
  ['behrad', 'بهراد یزدانی'],
  ['hana_k', 'هانا'],
  ['sepehr77', 'سپهر'],
  ['maryam_d', 'مریم درویش'],
  ['noah_b', 'Noah Bennett'],
  ['yas.green', 'یاس سبزواری'],
  ['farbod', 'فربد'],
  ['olivia_w', 'Olivia Wren'],
  ['pouya_dev', 'پویا رستگار'],
  ['rojina', 'روژینا'],
  ['arvin.h', 'آروین حیدری'],
  ['mahsa_art', 'مهسا'],
  ['lucas_m', 'Lucas Moreau'],
  ['ghazal_t', 'غزل توکلی'],
  ['danial_r', 'دانیال'],
  ['setareh', 'ستاره افشار'],
  ['bardia', 'بردیا'],
  ['ella_j', 'Ella Jensen'],
  ['hooman_z', 'هومن زارع'],
  ['atefeh', 'عاطفه'],
  ['ramtin', 'رامتین کاویان'],
]

/** People whom nobody plays: they fill a community, and two of three are always there. */
export function seedCrowd(service: Service): Account[] {
  // The place alone decides the looks: place 11 gets no picture (11 % 4 is 3) and isn't staged (11
  // % 3 is 2).
  return NAMES.map(([username, displayName], place) =>
    createAccount(service, {
      user: { username, displayName, avatar: place % 4 === 3 ? null : portrait(service, place) },
      isStaged: place % 3 !== 2,
    }),
  )
}
