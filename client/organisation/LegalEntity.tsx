/*
 * Shows the page of one legal entity, as `legalEntitySpec` describes it.
 */
import { PlacePage } from 'client/record/places/PlacePages'
import { legalEntitySpec } from './legalEntities'

export const LegalEntity = () => <PlacePage spec={legalEntitySpec} />
