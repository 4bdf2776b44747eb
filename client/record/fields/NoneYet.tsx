import { t } from 'client/platform/texts'
import { Link } from 'react-router'

interface NoneYetProps {
  /** What there is none of. */
  text: string
  /** What the link is called, and where the first one is made. */
  add: string
  to: string
  mayAdd: boolean | undefined
}

/** For a choice without entries. The form beside which the link opens keeps what is typed. */
export const NoneYet = ({ text, add, to, mayAdd }: NoneYetProps) => (
  <span>
    {text}.{' '}
    {mayAdd ? (
      <Link to={to} target="_blank">
        {add}
      </Link>
    ) : (
      t('askAdministrator')
    )}
  </span>
)
