/*
 * Shows the form for a new legal entity, from `legalEntitySpec`.
 */
import { AddPlace } from 'client/record/places/PlacePages'
import { legalEntitySpec } from './legalEntities'

export const LegalEntityAdd = () => <AddPlace spec={legalEntitySpec} />
