/*
 * Declares the `projects` table, the handle through which other backend code reaches stored
 * projects.
 */
import { kind } from 'backend/platform/kinds'
import { ofStaged, openIn } from 'backend/staged/kinds'
import type { ProjectRecord } from 'model/projects/projects'

export const Projects = kind<ProjectRecord>('projects', { guarded: true, keys: { openIn }, together: ofStaged })
