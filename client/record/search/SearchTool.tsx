import { Button } from '@mantine/core'
import { IconSearch } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import type { ListSearch } from 'client/record/listSearch'
import { observer } from 'mobx-react-lite'
import { lazy, Suspense, useRef, useState } from 'react'

const SearchPanel = lazy(() => import('./SearchPanel'))

/** The button over a list that opens its search panel. The panel is fetched for the first press, and stays. */
export const SearchTool = observer(function SearchTool({ list }: { list: { search: ListSearch } }) {
  const [isOpen, setOpen] = useState(false)
  const [wasOpened, setOpened] = useState(false)
  const opener = useRef<HTMLButtonElement>(null)
  function close() {
    setOpen(false)
    opener.current?.focus()
  }
  return (
    <div id="o-wrapper" className="o-wrapper">
      <Button
        ref={opener}
        id="c-button--slide-right"
        className="c-button"
        variant="subtle"
        color="gray"
        leftSection={<IconSearch size={16} stroke={1.75} />}
        title={t('table.axtar')}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => {
          setOpened(true)
          setOpen(true)
        }}
      >
        {t('table.axtar')}
      </Button>
      {wasOpened && (
        <Suspense>
          <SearchPanel search={list.search} isOpen={isOpen} onClose={close} />
        </Suspense>
      )}
    </div>
  )
})
