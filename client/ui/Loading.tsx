import styles from './Loading.module.css'

// The dots themselves are drawn by index.html, where they turn before any style sheet has arrived.
const dots = ['1', '2', '3', '4', '5'].map(dot => <div key={dot} className="circle" />)

/** Five dots around a centre. The box that holds them says where they stand. */
export const Loading = () => (
  <div className={styles.place} role="status" aria-busy>
    <div className="loader_2">{dots}</div>
  </div>
)

/** It turns in the middle of the window, where the start loader turned before. */
export const WindowLoading = () => (
  <div className={styles.window}>
    <Loading />
  </div>
)
