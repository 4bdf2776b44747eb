import { useSubscription } from 'client/platform/connection'
import { language } from 'client/platform/texts'

/** The names behind the ids on a customer's card. They are asked for together with it, so that the card is drawn once. */
export function useCustomerLists(own: 'thisContactUserCategory' | 'thisCompaniesUserCategory'): { ready: boolean } {
  const lists = [
    useSubscription('contactCategory', language.current),
    useSubscription(own),
    useSubscription('thisContactSources'),
    useSubscription('pipelineAll'),
    useSubscription('planningPipelineAll'),
  ]
  return { ready: lists.every(({ ready }) => ready) }
}
