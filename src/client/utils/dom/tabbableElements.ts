const FOCUSABLE = 'a[href], button, input, select, textarea, summary, iframe, [tabindex], [contenteditable="true"]';
const SKIPPED = ':disabled, [tabindex="-1"], [type="hidden"], [inert] *';

export const getTabbableElements = (container: Element | null | undefined) =>
  [...(container?.querySelectorAll<HTMLElement>(FOCUSABLE) ?? [])].filter((element) => !element.matches(SKIPPED));

/** Passes over what cannot take the focus, such as a hidden or removed element. Answers whether one took it. */
export const focusFirstOf = (candidates: readonly (HTMLElement | null | undefined)[]) =>
  candidates.some((candidate) => {
    candidate?.focus();
    return !!candidate && document.activeElement === candidate;
  });
