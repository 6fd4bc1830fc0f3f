let cachedIsGrammarlyInstalled: boolean | undefined;

export function isGrammarlyInstalled() {
  cachedIsGrammarlyInstalled ??= document.querySelector('grammarly-desktop-integration') !== null;
  return cachedIsGrammarlyInstalled;
}

/** Whether this extension is to blame: it rewrites text behind the editor's back, which then selects out of range. */
export const isGrammarlyError = (error: unknown) =>
  (error instanceof Error || error instanceof DOMException) &&
  error.name === 'IndexSizeError' &&
  isGrammarlyInstalled();
