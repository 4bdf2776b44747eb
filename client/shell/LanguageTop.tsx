import { language, showLanguage, t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import styles from './LanguageTop.module.css'

const choices = [
  { code: 'az', label: 'Az', name: 'Azərbaycan dili' },
  { code: 'ru', label: 'Ru', name: 'Русский' },
  { code: 'en', label: 'En', name: 'English' },
] as const

/** Changes the language of this page only; the profile keeps its own. */
export const LanguageTop = observer(function LanguageTop({ className }: { className?: string }) {
  return (
    <nav className={className} aria-label={t('accounts.language')}>
      <span className={styles.segments}>
        {choices.map(({ code, label, name }) => (
          <button
            key={code}
            type="button"
            lang={code}
            title={name}
            data-lang={code}
            aria-pressed={language.current === code}
            className={`langButton ${language.current === code ? 'active' : ''}`}
            onClick={() => showLanguage(code)}
          >
            {label}
          </button>
        ))}
      </span>
    </nav>
  )
})
