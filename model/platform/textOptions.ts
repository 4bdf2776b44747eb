import type { InitOptions } from 'i18next'

/** How texts are written in `texts/`, for whoever fills their places. */
export const textOptions: InitOptions = {
  fallbackLng: 'en',
  initAsync: false,
  nsSeparator: false,
  interpolation: { prefix: '__', suffix: '__', escapeValue: false },
}
