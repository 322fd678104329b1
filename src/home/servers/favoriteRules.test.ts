import { expect, test } from 'vitest'
import { parseFavorites } from './favoriteRules'

test('damaged favourites cost no more than themselves', () => {
  expect([parseFavorites('[3,"3",0,-1,"x",7]'), parseFavorites('{}'), parseFavorites('[3')]).toEqual([
    [3, 7],
    [],
    [],
  ])
})
