import { capitalize, escape as escapeHtml } from 'es-toolkit';
import type { Release } from '#common/api/cmsApi.ts';
import { APP_NAME } from '#common/config/clientConfig.ts';
import { RELEASE_NOTES_TOPIC, RELEASES } from '../cms/releases.ts';

const SUPPORT_ADDRESS = 'support@localhost';

const REFERRAL = `<p>This installation of ${APP_NAME} is run locally. Whoever runs it can tell you more about this topic:
  <a href="mailto:${SUPPORT_ADDRESS}">${SUPPORT_ADDRESS}</a></p>`;

const renderRelease = ({ title, version, date, body }: Release) =>
  `<h2>${escapeHtml(title)}</h2><p><small>Version ${version}, ${date}</small></p><p>${escapeHtml(body)}</p>`;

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
    ${lastSegment === RELEASE_NOTES_TOPIC ? RELEASES.map(renderRelease).join('') : REFERRAL}
    <p><a href="/">Back to ${APP_NAME}</a></p>
  </body>
</html>`;
}
