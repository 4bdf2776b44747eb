import { observer } from 'mobx-react-lite'
import { PhoneWidget } from './PhoneWidget'

interface PhonePanelProps {
  /** The place for it in the top bar. */
  bar: HTMLElement | null
}

/** Calls and queues, beside every page. */
const PhonePanel = observer(function PhonePanel({ bar }: PhonePanelProps) {
  return <PhoneWidget bar={bar} />
})

export default PhonePanel
