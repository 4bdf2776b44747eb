/*
 * Binds the shared pipeline editor to each of its two kinds.
 */
import { PipelineEditor } from './PipelineEditor'

export const DealPipelines = () => <PipelineEditor kind="deal" />
export const ProjectPipelines = () => <PipelineEditor kind="project" />
