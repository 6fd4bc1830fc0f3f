import { capitalize, escape as escapeHtml } from 'es-toolkit';
import type { Release } from '#common/api/cmsApi.ts';
import { APP_NAME } from '#common/config/clientConfig.ts';
import { renderPlainPage } from '../../http/plainPage.ts';
import { RELEASE_NOTES_TOPIC, RELEASES } from '../cms/releases.ts';

const REFERRAL = `<p>This ${APP_NAME} is run by somebody you know, or by you. Whoever it is can help you, and tell you more
  about this topic.</p>`;

const renderRelease = ({ title, version, date, body }: Release) =>
  `<h2>${escapeHtml(title)}</h2><p><small>Version ${version}, ${date}</small></p><p>${escapeHtml(body)}</p>`;

/** Stands where the application links to its web site: help, status, terms and the like. */
export function renderSitePage(path: string) {
  const lastSegment = path.split('/').findLast(Boolean) ?? 'help';
  return renderPlainPage({
    title: escapeHtml(capitalize(lastSegment.replaceAll('-', ' '))),
    style: 'body { font: 16px/1.5 system-ui, sans-serif; max-width: 36em; margin: 15vh auto; padding: 0 1.5em; }',
    body: `${lastSegment === RELEASE_NOTES_TOPIC ? RELEASES.map(renderRelease).join('') : REFERRAL}
    <p><a href="/">Back to ${APP_NAME}</a></p>`,
  });
}
