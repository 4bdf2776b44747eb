/** A service that is set up over the page. */
export interface ConnectionProps {
  title: string
  opened: boolean
  onClose(): void
}
