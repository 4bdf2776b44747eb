// Founds a company, whether Tolvan runs or not, and prints the link with which its owner chooses a password.
import { createInterface, type Interface } from 'node:readline/promises'
import { parseArgs } from 'node:util'
import { passwordLink } from 'backend/accounts/accounts'
import { FoundingRefused, NewCompany } from 'backend/founding/foundCompany'
import { askToFound, found } from 'backend/newCompanies'
import { endWith } from 'backend/obstacles'
import { hashToken, newToken } from 'backend/platform/secrets'
import { settingsFrom } from 'backend/platform/settings'
import { currencies } from 'backend/platform/sharedLists'
import { openBackend, ownUrl } from 'backend/start'
import { languageCodes } from 'model/platform/reference'

/**
 * Something the command has to know. The same read checks what is typed at the keyboard and what
 * came with the command, and undefined from it means that the answer will not do.
 */
interface Question {
  text: string
  /** What is meant where nothing is said. */
  usual?: string
  /** The answer, if it is one. */
  read(typed: string): string | undefined
  problem(typed: string): string
}

const oneOf = (what: string, choices: readonly string[]): Question => ({
  text: `${what} (${choices.join(', ')})`,
  usual: choices[0],
  // Upper and lower case do not matter, but the spelling of the list is returned: "usd" becomes
  // "USD". The currency is later looked up by exactly that name.
  read: typed => choices.find(choice => choice.toLowerCase() === typed.toLowerCase()),
  problem: typed => `There is no ${what.toLowerCase()} "${typed}". Choose one of ${choices.join(', ')}`,
})

const { shape } = NewCompany
/**
 * The order is that of the values which said returns, since answers pairs the two by index.
 */
const questions: Question[] = [
  {
    text: 'Name of the company',
    // safeParse does not throw: data is undefined where the text does not fit.
    read: typed => shape.name.safeParse(typed).data,
    problem: () => `The company needs a name, e.g. "Olga's Shop"`,
  },
  {
    text: 'First name and surname of its owner',
    // Needs two words at least, and leaves single blanks between them, at which the name is split
    // later.
    read: typed => (/\S\s+\S/.test(typed) ? typed.trim().replace(/\s+/g, ' ') : undefined),
    problem: () => 'The owner needs a first name and a surname, e.g. "Olga Owner"',
  },
  {
    text: 'E-mail address of the owner',
    read: typed => shape.address.safeParse(typed).data,
    problem: () => 'The owner needs an e-mail address to sign in with, e.g. olga@shop.example',
  },
  oneOf('Language', languageCodes),
  oneOf(
    'Currency',
    currencies.map(({ name }) => name),
  ),
]

function end(problem: string): never {
  console.error(problem)
  process.exit(1)
}

/**
 * Like end it does not return, so it can stand behind ?? where a text is expected.
 */
const endWithExample = (problem: string) =>
  end(`${problem}. In whole:

  npm run company -- "Olga's Shop" "Olga Owner" olga@shop.example --language en --currency USD`)

/** What stands behind the command, in the order of the questions. */
function said(): (string | undefined)[] {
  try {
    // Without it, npm takes the options for its own, and the company would get another language.
    if ('npm_config_language' in process.env || 'npm_config_currency' in process.env)
      throw new Error('"--" has to stand before the answers')
    const options = { language: { type: 'string' }, currency: { type: 'string' } } as const
    const { positionals, values } = parseArgs({ allowPositionals: true, options })
    const [name, owner, address, ...others] = positionals
    if (others.length > 0) throw new Error('Names of several words stand in quotation marks')
    return [name, owner, address, values.language, values.currency]
  } catch (error) {
    // Options that parseArgs does not know end up here too, as it throws on them.
    return endWithExample((error as Error).message)
  }
}

async function ask(keyboard: Interface, question: Question): Promise<string> {
  const { text, usual = '', read, problem } = question
  // Enter alone takes the usual answer, which the prompt shows in brackets.
  const typed = (await keyboard.question(`${text}${usual && ` [${usual}]`}: `)) || usual
  const answer = read(typed)
  if (answer) return answer
  console.log(problem(typed))
  return ask(keyboard, question)
}

/** Where somebody is there to ask, he is asked for what is missing. */
async function answers(): Promise<string[]> {
  const given = said()
  // Only a missing name, owner or address starts the questions, and only at a terminal. Once they
  // have started, a language or currency that was not given is asked for as well.
  const isAsking = process.stdin.isTTY && given.slice(0, 3).includes(undefined)
  const keyboard = isAsking ? createInterface(process.stdin, process.stdout) : undefined
  const leave = () => process.exit(1)
  // Ctrl+C or the end of the input closes the keyboard, and the open question would never be
  // answered.
  keyboard?.on('close', leave)
  const answers: string[] = []
  for (const [index, question] of questions.entries()) {
    const { usual = '', read, problem } = question
    // Without a keyboard the usual answer steps in. Whatever read then refuses ends the command
    // with the example.
    const typed = given[index] ?? (keyboard ? await ask(keyboard, question) : usual)
    answers.push(read(typed) ?? endWithExample(problem(typed)))
  }
  // The listener goes first, because close sets off the same event and would end the command
  // before anything is founded.
  keyboard?.off('close', leave).close()
  return answers
}

const settings = settingsFrom(process.env)
const { dataDir = '', port } = settings

/** Alone with the records. */
function foundHere(wish: NewCompany) {
  const backend = openBackend(settings)
  backend.publicUrl = settings.publicUrl ?? ownUrl(settings, port)
  // The records are closed even when the founding fails, so that they do not stay locked for
  // others.
  try {
    return found(backend, wish)
  } finally {
    backend.store.close()
  }
}

/** Where Tolvan runs, it founds the company. Another such command has the records for a moment only. */
async function foundAnywhere(wish: NewCompany) {
  // A busy database means that another process has the records, and that one is asked to found the
  // company. If nobody answers, the holder may have been a command that is about to finish, so it
  // all starts again. Other errors leave the loop at once.
  while (true) {
    try {
      return { ...foundHere(wish), isRunning: false }
    } catch (error) {
      if ((error as { code?: string }).code !== 'SQLITE_BUSY') throw error
    }
    const answer = await askToFound(dataDir, wish)
    if (answer) return { ...answer, isRunning: true }
  }
}

const [name = '', owner = '', address = '', language, currency] = await answers()
/**
 * Only the hash of this goes into the wish. The token itself appears in the printed link and
 * nowhere else here.
 */
const token = newToken()
/**
 * The owner's name is split at its last blank: "Anna Maria Owner" has the first name "Anna Maria".
 */
const wish = NewCompany.parse({
  name,
  firstname: owner.slice(0, owner.lastIndexOf(' ')),
  lastname: owner.slice(owner.lastIndexOf(' ')),
  address,
  language,
  currency: currencies.find(one => one.name === currency)?._id,
  reset: hashToken(token),
})

try {
  const answer = await foundAnywhere(wish)
  // A refusal can come as an answer or, further down, as a thrown error. Either way its reason is
  // printed and the exit code is 1.
  if ('refusal' in answer) end(answer.refusal)
  console.log(`
  ${name} is there. ${answer.isRunning ? '' : 'Start Tolvan with npm start. Then '}${owner} chooses a password here, within a week:

    ${passwordLink(answer.publicUrl, token, wish.language)}
`)
  for (const hint of answer.hints) console.log(`  ${hint}`)
} catch (error) {
  if (error instanceof FoundingRefused) end(error.message)
  endWith(error, settings)
}
