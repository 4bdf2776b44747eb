import { t } from 'client/platform/texts'

/** Said under a field that must not be empty. */
export const required = (name: string) => t('validationErrors.required', { name })
