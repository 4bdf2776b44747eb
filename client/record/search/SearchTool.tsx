import { Button } from '@mantine/core'
import { IconSearch } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import type { OpenList } from 'client/record/listSpec'
import { observer } from 'mobx-react-lite'
import { lazy, Suspense, useEffect, useRef, useState } from 'react'

const loadPanel = () => import('./SearchPanel')
const SearchPanel = lazy(loadPanel)

/** The button over a list that opens its search panel, marked while that leaves records out. */
export const SearchTool = observer(function SearchTool({ list: { search } }: { list: OpenList }) {
  const [isOpen, setOpen] = useState(false)
  const [wasOpened, setOpened] = useState(false)
  const opener = useRef<HTMLButtonElement>(null)
  // It comes after the list, but before the first press.
  useEffect(() => void loadPanel(), [])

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
        variant={search.isNarrowed ? 'light' : 'subtle'}
        color={search.isNarrowed ? undefined : 'gray'}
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
          <SearchPanel search={search} isOpen={isOpen} onClose={close} />
        </Suspense>
      )}
    </div>
  )
})
