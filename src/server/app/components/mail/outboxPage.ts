import { escape as escapeHtml } from 'es-toolkit';
import type { Mail } from '#common/api/mailApi.ts';
import { APP_NAME } from '#common/config/clientConfig.ts';
import { renderPlainPage } from '../../http/plainPage.ts';

const STYLE = `
  body { font: 15px/1.5 system-ui, sans-serif; max-width: 40em; margin: 8vh auto; padding: 0 1em; overflow-wrap: anywhere; }
  article { margin-top: 1.5em; border: 1px solid #8886; border-radius: 12px; overflow: hidden; }
  article > :is(header, p) { margin: 0; padding: 1em 1.25em; }
  h2 { margin: 0; font-size: 1.15em; }
  small { opacity: 0.7; }`;

const renderEntry = ({ to, subject, html, timestamp }: Mail) => `
    <article>
      <header>
        <h2>${escapeHtml(subject)}</h2>
        <small>To ${escapeHtml(to)}, ${new Date(timestamp).toLocaleString()}</small>
      </header>
      ${html}
    </article>`;

export const renderOutboxPage = (mails: readonly Mail[]) =>
  renderPlainPage({
    title: 'Outbox',
    style: STYLE,
    body: `<p>This installation of ${APP_NAME} delivers no emails. It keeps them here, for this computer only.</p>
    ${mails.map(renderEntry).join('') || '<p>There are none yet.</p>'}`,
  });
