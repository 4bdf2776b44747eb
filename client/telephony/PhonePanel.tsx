/** Calls and queues, beside every page. */
const PhonePanel = () => null

export default PhonePanel
