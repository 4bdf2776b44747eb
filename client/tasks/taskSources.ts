/** Who asks for the tasks of a record or of a person, and who counts them. */
export const taskSources = {
  contact: { list: 'thisContactTasks', count: 'thisContactTaskCount' },
  company: { list: 'thisCompanyTasks', count: 'thisCompanyTaskCount' },
  deal: { list: 'thisLeadTasks', count: 'thisLeadTaskCount' },
  project: { list: 'thisProjectTasks', count: 'thisProjectTaskCount' },
  person: { list: 'thisUserCompanyAnalysis', count: 'getProfileTaskCount' },
} as const
