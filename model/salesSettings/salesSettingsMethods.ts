/*
 * Merges the method tables of three areas into one, and the publication tables of two; on equal
 * names the later spread wins.
 */
import { customFieldMethods, customFieldPublications } from './customFieldMethods'
import { groupMethods, groupPublications } from './groupMethods'
import { pipelineMethods } from './pipelineMethods'

export const salesSettingsMethods = { ...customFieldMethods, ...groupMethods, ...pipelineMethods }

export const salesSettingsPublications = { ...customFieldPublications, ...groupPublications }
