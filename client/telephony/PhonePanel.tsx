import { SipSettings } from 'client/platform/collections'
import { observer } from 'mobx-react-lite'
import { PhoneWidget } from './PhoneWidget'
import { Softphone } from './Softphone'

interface PhonePanelProps {
  /** The place for it in the top bar. */
  bar: HTMLElement | null
}

/** Calls and queues, beside every page. */
export const PhonePanel = observer(function PhonePanel({ bar }: PhonePanelProps) {
  return SipSettings.findOne()?.provider === 'sip2' ? <Softphone bar={bar} /> : <PhoneWidget bar={bar} />
})
