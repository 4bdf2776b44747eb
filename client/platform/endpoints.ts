import { endpointsAt } from 'model/platform/endpoints'
import { Tenants } from './collections'

/** What sites and services outside get: they reach us there, also while this page was opened at another address. */
export const endpoints = () => endpointsAt(Tenants.findOne()?.publicUrl ?? window.location.origin)
