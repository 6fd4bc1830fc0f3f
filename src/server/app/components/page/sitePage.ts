import { capitalize, escape as escapeHtml } from 'es-toolkit';
import type { Release } from '#common/api/cmsApi.ts';
import { APP_NAME } from '#common/config/clientConfig.ts';
import { renderPlainPage } from '../../http/plainPage.ts';
import { RELEASE_NOTES_TOPIC, RELEASES } from '../cms/releases.ts';

const REFERRAL = `<p>This ${APP_NAME} is run by somebody you know, or by you. Whoever it is can help you, and tell you more
  about this topic.</p>`;

const FIRST_STEPS = `<ul>
  <li>Drag a tool from the left onto the board, or double-click an empty place to write a note there.</li>
  <li>Click something to change it: the tools for it appear on the left.</li>
  <li>A board can hold others. Double-click one to open it; "Home" leads back.</li>
  <li>"Unsorted", on the right, keeps what has no place yet.</li>
  <li>"Share" lets others in, by email or by link.</li>
  <li>What you delete stays in the trash, from where it can be restored.</li>
</ul>`;

const renderRelease = ({ title, version, date, body }: Release) =>
  `<h2>${escapeHtml(title)}</h2><p><small>Version ${version}, ${date}</small></p><p>${escapeHtml(body)}</p>`;

/** Stands where the application links to its web site: help, status, terms and the like. */
export function renderSitePage(path: string) {
  const lastSegment = path.split('/').findLast(Boolean) ?? 'help';
  return renderPlainPage({
    title: escapeHtml(capitalize(lastSegment.replaceAll('-', ' '))),
    style: 'body { font: 16px/1.5 system-ui, sans-serif; max-width: 36em; margin: 15vh auto; padding: 0 1.5em; }',
    body: `${lastSegment === 'help' ? FIRST_STEPS : ''}
    ${lastSegment === RELEASE_NOTES_TOPIC ? RELEASES.map(renderRelease).join('') : REFERRAL}
    <p><a href="/">Back to ${APP_NAME}</a></p>`,
  });
}
