// Finds the browser for the tests, and installs one where there is none.
import { exec } from 'node:child_process'
import { accessSync, constants, existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { promisify } from 'node:util'
import { chromium } from '@playwright/test'

/** The light ones first: a whole browser draws a hidden tab of its own beside every page. */
const names = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome']

/** The full path of a Chromium: the one in CHROMIUM, else the first on the PATH. Without one Playwright takes its own. */
export function findChromium(): string | undefined {
  if (process.env.CHROMIUM) return process.env.CHROMIUM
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

const run = promisify(exec)

export async function ensureChromium() {
  if (findChromium() || existsSync(chromium.executablePath())) return
  console.log('Installing Chromium for the browser tests …')
  const isRoot = process.getuid?.() === 0
  if (isRoot && (await installPackage())) return
  await run('npx playwright install chromium-headless-shell')
}

/** From Debian and its relatives, whose package brings all that a browser needs. */
const installPackage = () =>
  run('apt-get update -qq && apt-get install -y -qq --no-install-recommends chromium-headless-shell').then(
    () => true,
    () => false,
  )
