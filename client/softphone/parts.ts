/*
 * Holds the phone's language and gives the other modules their texts and page elements.
 */
import type { LanguageCode } from 'model/platform/reference'
import az from 'texts/az/softphone.json'
import en from 'texts/en/softphone.json'
import ru from 'texts/ru/softphone.json'

const texts = { az, en, ru }
export type SoftphoneText = keyof typeof en

let language: LanguageCode = 'en'

/**
 * Any language but "az" and "ru" falls back to English.
 */
export const speak = (lang: string) => {
  language = lang === 'az' || lang === 'ru' ? lang : 'en'
  document.documentElement.lang = language
}

/**
 * Replaces each __name__ by its value; one without a value vanishes.
 */
export const t = (key: SoftphoneText, values: Record<string, string> = {}) =>
  texts[language][key].replace(/__(\w+)__/g, (_, name) => values[name] ?? '')

/**
 * Fails loudly at a missing id; whether the element really is a Type is not checked.
 */
export function part<Type extends HTMLElement = HTMLElement>(id: string): Type {
  const element = document.getElementById(id)
  if (!element) throw new Error(`The page has no ${id}`)
  return element as Type
}

export function make<Name extends keyof HTMLElementTagNameMap>(
  name: Name,
  properties: Partial<HTMLElementTagNameMap[Name]> = {},
  ...children: (Node | string)[]
) {
  const element = Object.assign(document.createElement(name), properties)
  element.append(...children)
  return element
}
