import { type Chance, day } from './chance'
import { tags } from './settings'

/** Whoever sells more stands here more often. */
export const sellers = ['demo', 'manager', 'seller', 'seller', 'murad', 'murad'].map(username => `demoUser${username}`)

/** Who looks after a record, who may see it and since when it is there. Most are for everybody. */
export function ownership(chance: Chance, from: Date, to = new Date()) {
  const responsibleUser = chance.oneOf(sellers)
  const author = chance.oneOf(sellers)
  const groupId = chance.happens(92) ? 'none' : chance.oneOf(['sellers', 'managers'])
  return {
    responsibleUser,
    author,
    followers: [...new Set([responsibleUser, author])],
    groupId,
    publicData: groupId === 'none',
    createdAt: chance.moment(from, to),
  }
}

/** The day on which the customer at this place of the list was added: they came one after the other, the last today. */
export function customerSince(index: number, count: number): [from: Date, to: Date] {
  const days = Math.floor((index / count) * 390) - 389
  return [day(days), new Date(Math.min(day(days + 1).getTime(), Date.now()))]
}

export const someTags = (chance: Chance) => (chance.happens(35) ? chance.some(tags, 3).map(({ _id }) => _id) : [])
