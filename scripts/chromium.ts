// Finds the browser for the tests, and installs one where there is none.
import { exec } from 'node:child_process'
import { accessSync, constants, existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { promisify } from 'node:util'
import { chromium } from '@playwright/test'

const light = ['chromium-headless-shell', 'chrome-headless-shell']
const whole = ['chromium', 'chromium-browser', 'google-chrome']

function onPath(names: string[]): string | undefined {
  const places = (process.env.PATH ?? '').split(delimiter).flatMap(folder => names.map(name => join(folder, name)))
  return places.find(place => {
    try {
      accessSync(place, constants.X_OK)
      return true
    } catch {
      return false
    }
  })
}

/** Whether Playwright has a light one of its own, which it takes by itself. */
const hasOwn = () =>
  existsSync(chromium.executablePath().replace(/([\\/]chromium)(-\d+)[\\/].*/, '$1_headless_shell$2'))

const findLight = () => process.env.CHROMIUM || onPath(light)

/**
 * The full path of a Chromium; without one Playwright takes its own. A whole browser draws a hidden tab of its own beside
 * every page, so it is the last choice.
 */
export const findChromium = () => findLight() || (hasOwn() ? undefined : onPath(whole))

const run = promisify(exec)

export async function ensureChromium() {
  if (findLight() || hasOwn()) return
  console.log('Installing a light Chromium for the browser tests …')
  const isRoot = process.getuid?.() === 0
  if (isRoot && (await installPackage())) return
  await run('npx playwright install chromium-headless-shell').catch(error => {
    if (!findChromium()) throw error
  })
}

/** From Debian and its relatives, whose package brings all that a browser needs. */
const installPackage = () =>
  run('apt-get update -qq && apt-get install -y -qq --no-install-recommends chromium-headless-shell').then(
    () => true,
    () => false,
  )
