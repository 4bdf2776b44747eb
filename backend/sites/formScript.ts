/**
 * What a form does where there are scripts: the page around it hears how high the form is, less what that page adds for its
 * surroundings, a second click sends nothing, and while nobody answers here the form waits with all that was typed. It works
 * without.
 */
export const formScript = `
const uuid = new URLSearchParams(location.search).get('uuid')
const sheet = document.querySelector('main')
const tell = () => parent.postMessage({ source: 'tolvanWebForm', uuid, formHeight: sheet.offsetHeight - 130 }, '*')
if (uuid) new ResizeObserver(tell).observe(sheet)

const button = document.querySelector('form button')
const wait = isOn => button && (button.disabled = isOn)
const isHere = () => fetch('/', { method: 'HEAD' }).then(({ status }) => status < 500, () => false)
addEventListener('submit', async event => {
  event.preventDefault()
  wait(true)
  for (let tries = 0; tries < 30 && !(await isHere()); tries++) await new Promise(next => setTimeout(next, 1000))
  event.target.submit()
})
addEventListener('pageshow', () => wait(false))
`
