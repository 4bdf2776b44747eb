// Shows web forms on pages of other sites: each placeholder gets a frame, which is as high as its form.

/** What the page of a form tells the page that it stands in. */
interface FormMessage {
  source?: unknown
  uuid?: string
  formHeight?: unknown
  navigateHome?: unknown
}

const surroundings = 130

function showForms() {
  for (const place of document.querySelectorAll<HTMLElement>('.tolvanWebForm[data-pd-webforms]:not([id])')) {
    const address = place.dataset.pdWebforms
    if (!address) continue
    place.id = `id${Math.random().toString(36).slice(7)}`
    const frame = document.createElement('iframe')
    frame.src = `${address}?embeded=1&uuid=${place.id}`
    frame.name = `${window.location.href}-${place.id}`
    for (const [name, value] of [
      ['scrolling', 'no'],
      ['frameborder', '0'],
      ['seamless', ''],
    ] as const)
      frame.setAttribute(name, value)
    const common = { position: 'relative', width: '100%', minWidth: '320px', height: '100%', overflow: 'hidden' }
    Object.assign(frame.style, common, { maxWidth: '768px', border: '0' })
    Object.assign(place.style, common)
    place.append(frame)
  }
}

function hear({ data, origin }: MessageEvent<FormMessage | null>) {
  if (typeof data !== 'object' || data === null) return
  const frame = document.getElementById(`${data.uuid}`)?.querySelector('iframe')
  // Other frames of the page, and the page itself, may send whatever they like.
  if (!frame || data.source !== 'tolvanWebForm' || hostOf(origin) !== hostOf(frame.src)) return
  if (typeof data.formHeight === 'number' && !Number.isNaN(data.formHeight))
    frame.style.height = `${data.formHeight + surroundings}px`
  // The code of each form brings this script along: all of them open the same window.
  if (data.navigateHome === true) window.open(new URL('/', frame.src), 'tolvanHome')
}

const hostOf = (address: string) => {
  try {
    return new URL(address).host
  } catch {
    return undefined
  }
}

window.addEventListener('message', hear)
if (document.readyState === 'complete') showForms()
else window.addEventListener('load', showForms, { once: true })
