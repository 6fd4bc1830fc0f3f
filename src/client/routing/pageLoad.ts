export const refreshPage = () => window.location.reload();

/** Starts the application anew at one of its own paths. */
export function loadPageAtPath(path: string) {
  window.location.assign(path);
  // A new fragment alone loads nothing.
  if (path.startsWith('#')) refreshPage();
}
