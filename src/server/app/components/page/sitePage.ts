import { capitalize, escape as escapeHtml } from 'es-toolkit';
import { APP_NAME } from '#common/config/clientConfig.ts';

const SUPPORT_ADDRESS = 'support@localhost';

/** Stands where the application links to its web site: help, status, terms and the like. */
export function renderSitePage(path: string) {
  const lastSegment = path.split('/').findLast(Boolean) ?? 'help';
  const topic = escapeHtml(capitalize(lastSegment.replaceAll('-', ' ')));
  return `<!doctype html>
<html lang="en">
  <head>
    <meta charset="UTF-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <meta name="color-scheme" content="light dark" />
    <title>${topic} - ${APP_NAME}</title>
    <style>body { font: 16px/1.5 system-ui, sans-serif; max-width: 36em; margin: 15vh auto; padding: 0 1.5em; }</style>
  </head>
  <body>
    <h1>${topic}</h1>
    <p>This installation of ${APP_NAME} is run locally. Whoever runs it can tell you more about this topic:
      <a href="mailto:${SUPPORT_ADDRESS}">${SUPPORT_ADDRESS}</a></p>
    <p><a href="/">Back to ${APP_NAME}</a></p>
  </body>
</html>`;
}
