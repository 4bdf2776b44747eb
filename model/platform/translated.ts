/** A name in the person's language, or in the one in which it was first written. */
export const getTextByLang = (texts: Partial<Record<string, string>> | undefined, language: string, fallback: string) =>
  texts?.[language] || texts?.[fallback]
