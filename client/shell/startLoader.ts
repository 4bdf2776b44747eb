/** The loader of index.html goes when the first layout stands. */
export const removeStartLoader = () => document.querySelector('.start-loader-showbox')?.remove()
