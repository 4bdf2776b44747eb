import { Page } from 'client/ui/Page'

/** A place that is kept for a shop to come. */
export const Ecommerce = () => <Page title="Ecom">{null}</Page>
