interface CountingTextProps {
  text: string
  /** Stands in the text, and is another one each second. */
  number: number
}

/** A countdown for the eye alone: what is read out stays the same, and so is said once. */
export function CountingText({ text, number }: CountingTextProps) {
  const [before, ...after] = text.split(`${number}`)
  return (
    <span>
      {before}
      {after.length > 0 && <span aria-hidden>{number}</span>}
      {after.join(`${number}`)}
    </span>
  )
}
