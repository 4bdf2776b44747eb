/**
 * What a form does where there are scripts: the page around it hears how high the form is, less what that page adds for its
 * surroundings, and a second click sends nothing. The form works without.
 */
export const formScript = `
const uuid = new URLSearchParams(location.search).get('uuid')
const sheet = document.querySelector('main')
const tell = () => parent.postMessage({ source: 'tolvanWebForm', uuid, formHeight: sheet.offsetHeight - 130 }, '*')
if (uuid) new ResizeObserver(tell).observe(sheet)

const button = document.querySelector('form button')
const wait = isOn => button && (button.disabled = isOn)
addEventListener('submit', () => wait(true))
addEventListener('pageshow', () => wait(false))
`
