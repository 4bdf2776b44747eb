import { RecordPage } from 'client/record/card/RecordPage'
import { dealCard } from './card'

export const Deal = () => <RecordPage spec={dealCard} />
