/*
 * Checks that `movedStock` adds the difference somebody typed to what is stored now.
 */
import { expect, test } from 'vitest'
import { movedStock, untouchedGoods } from './goods'

const product = { _id: 'chair', name: 'Chair', stores: [{ store: 'central', count: 13, active: true }] }
const typed = (count: string | undefined, seen: number) => ({
  ...untouchedGoods,
  stock: { '|central': { count, seen } },
})

// In the second case 12 over 15 means three fewer, so 13 becomes 10.
test.each([
  ['over the stock that is there', typed('12', 13), []],
  ['while a colleague took two out', typed('12', 15), [{ store: 'central', count: 10 }]],
  ['nowhere: only the switch was pressed', typed(undefined, 15), []],
])('a stock was typed %s', (_, goods, moved) => expect(movedStock(goods, product)).toEqual(moved))
