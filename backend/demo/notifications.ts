/*
 * Makes up the notifications that four of the demo's users find, each about something another of
 * the four did. A fixed round of events supplies the type, the translation key and the object, and
 * the loop over the readers adds the colleague's name, the time and whether it is read. Contacts
 * and deals come from the caller, and among the deals there should be won ones and some in the
 * second pipeline.
 */
import type { JournalType } from 'model/activity/journal'
import { NotificationRecord } from 'model/activity/notifications'
import type { DealRecord } from 'model/deals/deals'
import type { JournalAction } from 'model/platform/codes'
import { kindOfType } from 'model/record/recordKinds'
import { chanceOf, numbered, saved } from './chance'
import type { Clients } from './contacts'
import { people } from './people'
import { pipelines } from './settings'
import { missions } from './tasks'

const readers = people.filter(({ username }) => ['demo', 'manager', 'seller', 'murad'].includes(username))

/** What colleagues did lately, told to each of the others; the newest three are unread. */
export function foundNotifications({ contacts }: Clients, deals: DealRecord[]) {
  const chance = chanceOf('notifications')
  const [from, to] = pipelines
  const won = deals.filter(({ status }) => status)
  // Deals now in the second pipeline stand for those moved there from the first, which the event
  // below tells.
  const moved = deals.filter(({ pipe }) => pipe === to!._id)
  const about = (list: DealRecord[]) => {
    const { _id, leadname } = chance.oneOf(list)
    return { main_link: _id, object: leadname }
  }
  const someContact = () => {
    const { _id, contactname } = chance.oneOf(contacts)
    return { main_link: _id, object: contactname }
  }
  // filter(Boolean) takes out a missing place, so no empty part gets into the key:
  // actions.contact.edit.
  const told = (type: JournalType, action: JournalAction, place?: string) => ({
    lng_key: ['actions', type, place, action].filter(Boolean).join('.'),
    type,
    action,
    kind: kindOfType[place ?? type],
  })
  // Each event is called when it is needed, so its second turn in the round draws a new object.
  const events = [
    () => ({ ...told('lead', 'lead_comp'), ...about(won) }),
    () => ({
      ...told('lead', 'change_pipeline'),
      ...about(moved),
      oldPipe: from!.pipe,
      oldLine: from!.lines[0]!.name,
      newPipe: to!.pipe,
      newLine: to!.lines[0]!.name,
    }),
    () => ({ ...told('contact', 'add'), ...someContact() }),
    () => ({ ...told('lead', 'add'), ...about(deals) }),
    () => ({ ...told('task', 'done_task', 'contact'), ...someContact(), task: chance.oneOf(missions.topic) }),
    () => ({ ...told('contact', 'edit'), ...someContact() }),
    () => ({ ...told('contact', 'del'), object: 'Sınaq əlaqəsi' }),
  ]
  return readers.flatMap(reader => {
    // Leaves the reader out, so nobody is told about their own work.
    const others = readers.filter(person => person !== reader)
    // The index goes into both the id and the age: 0 is 12 minutes old, 3 is 885 minutes. The
    // reader's name in the id keeps the four sets apart.
    return numbered(14, index => {
      const { firstname, lastname, gender } = chance.oneOf(others)
      return {
        ...saved(NotificationRecord, {
          _id: `demoNotification${index + 1}of${reader.username}`,
          ...events[index % events.length]!(),
          user: `${firstname} ${lastname}`,
          context: gender,
          read: index > 2,
          createdAt: new Date(Date.now() - (index * index * 97 + 12) * 60_000),
        }),
        userId: `demoUser${reader.username}`,
      }
    })
  })
}
