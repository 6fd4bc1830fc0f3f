let cachedIsGrammarlyInstalled: boolean | undefined;

export function isGrammarlyInstalled() {
  cachedIsGrammarlyInstalled ??= document.querySelector('grammarly-desktop-integration') !== null;
  return cachedIsGrammarlyInstalled;
}

/** The extension rewrites editable text behind the editor's back, which then sets a selection out of range. */
export const isGrammarlyError = (error: unknown) =>
  (error instanceof Error || error instanceof DOMException) &&
  error.name === 'IndexSizeError' &&
  isGrammarlyInstalled();
