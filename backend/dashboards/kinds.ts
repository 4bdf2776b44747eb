import { kind } from 'backend/platform/kinds'
import type { WidgetRecord } from 'model/dashboards/widgets'

/** Whoever has made a card has it on his own dashboard. */
export const Widgets = kind<WidgetRecord & { userId: string }>('widgets')
