/*
 * Draws the previous and next buttons of a list whose length is unknown. It keeps no page of its
 * own: the owner passes the current one in and changes it when onTurn is called.
 */
import { Button } from '@mantine/core'
import { IconChevronLeft, IconChevronRight } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'

interface PageStepsProps {
  /** What the buttons are known by. */
  of?: 'Calls' | 'Email'
  page: number
  /**
   * Has to come from the owner, as without a total the last page can't be worked out here.
   */
  hasNext: boolean
  /**
   * Gets the page to go to, not a step: from page 3 the buttons pass 2 or 4.
   */
  onTurn(page: number): void
}

/** The way through a list of which nobody counts the pages. */
export const PageSteps = observer(function PageSteps({ of = 'Calls', page, hasNext, onTurn }: PageStepsProps) {
  return (
    <>
      <Button
        variant="default"
        className={`prev${of}`}
        disabled={page === 1}
        leftSection={<IconChevronLeft />}
        onClick={() => onTurn(page - 1)}
      >
        {t('table.previousPage')}
      </Button>
      <Button
        variant="default"
        className={`next${of}`}
        disabled={!hasNext}
        rightSection={<IconChevronRight />}
        onClick={() => onTurn(page + 1)}
      >
        {t('table.nextPage')}
      </Button>
    </>
  )
})
