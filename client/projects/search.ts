/*
 * Builds the search form for projects. The controls stand in the order of this array, and the
 * shared ones from `ofProjects` are put around the pipeline and its stage.
 */
import { own, ticked } from 'client/record/search/commonControls'
import { pipeline, searchForm, stage, text } from 'client/record/search/controls'
import { ofProjects } from 'client/staged/search'

export const projectSearch = searchForm('project', [
  text('projectname', 'project_name', 'projectname'),
  ...ofProjects.first,
  pipeline('project_pipeline', 'sector_select_lead_pipeline', 'lead.qif', { isListOnly: true }),
  stage('lead_line', 'sector_select_lead', 'lead.merhele', { needs: ticked('projects', 'pipe'), isListOnly: true }),
  ...ofProjects.last,
  own,
])
