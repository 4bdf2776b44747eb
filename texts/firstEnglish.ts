import accountStates from './en/accountStates.json'
import accounts from './en/accounts.json'
import startTexts from './en/start.json'
import validationErrors from './en/validationErrors.json'

/** What somebody may read before signing in. It comes with the scripts, so keep it small. */
export const firstEnglish = { ...startTexts, accountStates, accounts, validationErrors }
