/*
 * Shows the card page of a project as projectCard describes it.
 */
import { RecordPage } from 'client/record/card/RecordPage'
import { projectCard } from './card'

export const Project = () => <RecordPage spec={projectCard} />
