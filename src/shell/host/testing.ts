/**
 * QUORVINE_SHELL_TEST ("headless" or "visible") lets a test drive the window through a port, which the browser names
 * in its profile's DevToolsActivePort. Any program on the machine can use that port, so it is never open otherwise.
 */
export function getTestFlags({ QUORVINE_SHELL_TEST: mode }: NodeJS.ProcessEnv) {
  if (!mode) return [];
  return [
    '--remote-debugging-port=0',
    ...(mode === 'headless' ? ['--headless=new', '--screen-info={1440x900}'] : []),
    ...(process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []),
  ];
}
