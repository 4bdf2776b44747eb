import { t } from 'client/platform/texts'
import { Link } from 'react-router'

interface NoneYetProps {
  /** What there is none of. */
  text: string
  /** Leads whoever may make the first one there. */
  first?: false | { to: string; label: string }
}

/** For a choice without entries. The form beside which the link opens keeps what is typed. */
export const NoneYet = ({ text, first }: NoneYetProps) => (
  <span>
    {text}.{' '}
    {first ? (
      <Link to={first.to} target="_blank">
        {first.label}
      </Link>
    ) : (
      t('askAdministrator')
    )}
  </span>
)
