/*
 * Sets the project's own controls around the shared groups of `ofProjects`. The stage control
 * depends through `needs` on what `ticked('projects', 'pipe')` finds.
 */
import { pipeline, stage, text } from 'client/record/search/controls'
import { ofProjects, own, ticked } from './shared'

export const projectForm = [
  text('projectname', 'project_name', 'projectname'),
  ...ofProjects.first,
  pipeline('project_pipeline', 'sector_select_lead_pipeline', 'lead.qif', { isListOnly: true }),
  stage('lead_line', 'sector_select_lead', 'lead.merhele', { needs: ticked('projects', 'pipe'), isListOnly: true }),
  ...ofProjects.last,
  own,
]
