// Measures the speed that we want to keep, and prints each figure beside its bound. It fails nothing.
import { rmSync } from 'node:fs'
import { benchBrowser } from './bench/browser'
import { benchCalls } from './bench/calls'
import { benchChanges } from './bench/changes'
import { benchCorrespondence } from './bench/correspondence'
import { benchBoard, benchDeals } from './bench/deals'
import { benchFinance } from './bench/finance'
import { benchHoldups } from './bench/holdups'
import { benchJournal } from './bench/journal'
import { benchLine } from './bench/line'
import { benchNames } from './bench/names'
import { benchPages } from './bench/pages'
import { benchSales } from './bench/sales'
import { benchSizes } from './bench/sizes'
import { benchStatistics } from './bench/statistics'
import { folder } from './bench/surroundings'
import { benchTasks } from './bench/tasks'

// It builds what the others start.
benchSizes()
await benchPages()
benchNames()
await benchJournal()
await benchCorrespondence()
await benchChanges()
await benchCalls()
await benchSales()
await benchDeals()
await benchStatistics()
await benchFinance()
await benchTasks()
await benchHoldups()
await benchBrowser()
await benchBoard()
await benchLine()
rmSync(folder, { recursive: true })
