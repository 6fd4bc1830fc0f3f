/**
 * Draws a check mark in the surrounding text colour.
 */
export const Tick = () => (
  <svg className="Icon Tick" width="16" height="13" viewBox="0 0 16 13" aria-hidden="true">
    <path fill="currentColor" d="M.7 7.2 2.1 5.8 5.7 9.4 13.9 1 15.3 2.4 5.7 12.2z" />
  </svg>
);
