import { Button } from '@mantine/core'
import { t } from 'client/platform/texts'
import { EmptyState } from 'client/ui/EmptyState'
import { observer } from 'mobx-react-lite'
import { Link } from 'react-router'

/** What fills a list, as long as it is not connected. */
interface Missing {
  text: string
  /** Where it is done, for those who may. */
  page: string | false | undefined
}

export interface NothingCameProps {
  isSearched: boolean
  /** What has to be connected before there are any rows. */
  missing: false | Missing
  /** Where one may not see why nothing was found. */
  nothing?: string | false
}

/** In place of the rows of a list that an outside service fills. */
export const NothingCame = observer(function NothingCame({ isSearched, missing, nothing }: NothingCameProps) {
  if (isSearched || !missing) return <EmptyState text={nothing || t(isSearched ? 'table.emptyTable' : 'noEntries')} />
  return (
    <EmptyState
      text={missing.page ? missing.text : `${missing.text} ${t('askAdministrator')}`}
      action={
        missing.page && (
          <Button component={Link} to={missing.page} variant="default">
            {t('menu.settings')}
          </Button>
        )
      }
    />
  )
})
