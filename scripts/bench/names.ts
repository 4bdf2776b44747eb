/*
 * Times the search for a part of a name in a bare Table of a million rows, without a back-end or a
 * session. Each timed search follows a change to one of the rows it finds, so it shows what a
 * reader waits for while the data is in use.
 */
import { hasTyped, wordsAt } from 'backend/record/texts'
import { Table } from 'live/server/Table'
import { alphabetKey } from 'model/platform/letters'
import { median, report } from './figures'

const nameCount = 1_000_000
const firstNames =
  'Aysel Emil Leyla Tural Nigar Rauf Kamran Sevinc Orxan Günel Murad Lalə Elvin Zaur Aytac İlqar Cavid'.split(' ')
const surnames = 'Quliyeva Səlimov Qasımova Məmmədov Əliyev Hüseynov İbrahimova Rzayev Abbasov Kərimli Əhmədova'.split(
  ' ',
)

interface Named {
  _id: string
  name: string
}

/** The time that it takes to find names by what is typed. */
export function benchNames() {
  const table = new Table<Named>({ textOrder: alphabetKey })
  for (let index = 0; index < nameCount; index++) {
    // With 17 first names and 11 surnames, the pairs repeat after 187 rows; the index makes each
    // name unique. Index 1 gives `Emil Rzayev 1`.
    const name = `${firstNames[index % firstNames.length]} ${surnames[(index * 7) % surnames.length]} ${index}`
    table.put(`${index}`, { _id: `${index}`, name })
  }
  const nameOf = wordsAt('name')
  const page = (typed: string) => table.page({ only: hasTyped([nameOf], typed) }, 0, 20)
  // Run once beforehand, so that whatever the first search prepares is not timed.
  page('nobody')
  console.log(`A part of a name among ${nameCount}`)
  const medians = ['selimov', 'ILQAR 9999', '424242', 'nobody at all', 'e'].map(typed => {
    const times = Array.from({ length: 9 }, () => {
      const [changed] = page(typed)
      // Puts the first hit back as a new object, so the timed search cannot simply repeat the
      // previous result. Where nothing matches, nothing is changed.
      if (changed) table.put(changed._id, { ...changed })
      const started = performance.now()
      page(typed)
      return performance.now() - started
    })
    report(`  "${typed}"`, median(times), 'ms')
    return median(times)
  })
  report('  The slowest of them', Math.max(...medians), 'ms', 50)
}
