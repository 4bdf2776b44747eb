/*
 * Answers with a fixed list of twelve people, whatever account is given; some lack an address and
 * one lacks a phone, so both gaps occur.
 */
import type { ContactsService } from './contactsService'

const people = [
  ['Aygün Məmmədova', '+994 50 612 10 11', 'aygun@baglar.example'],
  ['Cavid Rzayev', '+994 55 612 10 12', 'cavid.rzayev@mail.example'],
  ['Elnarə Quliyeva', '+994 70 612 10 13', ''],
  ['Fərid Həsənov', '+994 51 612 10 14', 'ferid@tikinti.example'],
  ['Günel Abbasova', '+994 77 612 10 15', 'gunel.abbasova@mail.example'],
  ['İlqar Səfərov', '+994 50 612 10 16', ''],
  ['Könül İsmayılova', '+994 55 612 10 17', 'konul@saloncu.example'],
  ['Mahir Əliyev', '', 'mahir.aliyev@mail.example'],
  ['Nərgiz Hüseynli', '+994 70 612 10 19', 'nergiz@mail.example'],
  ['Orxan Babayev', '+994 51 612 10 20', ''],
  ['Sevda Kərimli', '+994 77 612 10 21', 'sevda.kerimli@mail.example'],
  ['Toğrul Nəbiyev', '+994 50 612 10 22', 'togrul@nebiyev.example'],
] as const

/** Stands in for a service that keeps contacts: every account has the same dozen. */
export const contactsStandIn: ContactsService = {
  // The id comes from the position: the entry without a phone is always `person7`. New people
  // belong at the end, because one put in between would shift the ids after it, and earlier copies
  // would then follow somebody else.
  contactsOf: async () =>
    people.map(([name, phone, address], index) => ({
      id: `person${index}`,
      name,
      phones: phone ? [phone] : [],
      emails: address ? [address] : [],
    })),
}
