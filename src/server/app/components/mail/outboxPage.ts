import { createHash } from 'node:crypto';
import { escape as escapeHtml } from 'es-toolkit';
import { type Mail, OUTBOX_KEY_FILE, OUTBOX_PAGE } from '#common/api/mailApi.ts';
import { APP_NAME } from '#common/config/clientConfig.ts';
import { renderPlainPage } from '../../http/plainPage.ts';

const STYLE = `
  body { font: 15px/1.5 system-ui, sans-serif; max-width: 40em; margin: 8vh auto; padding: 0 1em; overflow-wrap: anywhere; }
  article { margin-top: 1.5em; border: 1px solid #8886; border-radius: 12px; overflow: hidden; }
  article > :is(header, p) { margin: 0; padding: 1em 1.25em; }
  h2 { margin: 0; font-size: 1.15em; }
  small { opacity: 0.7; }
  input, button { font: inherit; padding: 0.3em 0.6em; }`;

// The cookie with the key goes to one path alone, which only this browser's storage knows: each port has its own.
const STORAGE_KEY = 'quorvine.outbox';
const GO_TO_PATH = `
  const path = localStorage.getItem('${STORAGE_KEY}');
  if (path && path !== location.pathname) {
    document.documentElement.hidden = true;
    location.replace(path);
  }`;
const KEEP_PATH = `
  localStorage.setItem('${STORAGE_KEY}', location.pathname);
  history.replaceState(null, '', '${OUTBOX_PAGE}');`;

export const OUTBOX_SCRIPTS = [GO_TO_PATH, KEEP_PATH]
  .map((script) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`)
  .join(' ');

const renderEntry = ({ to, subject, html, timestamp }: Mail) => `
    <article>
      <header>
        <h2>${escapeHtml(subject)}</h2>
        <small>To ${escapeHtml(to)}, ${new Date(timestamp).toLocaleString()}</small>
      </header>
      ${html}
    </article>`;

const SENT = 'These are copies of the latest emails. The mail server gets them too.';
const NOT_SENT = `This installation of ${APP_NAME} delivers no emails. Here they can be read.`;

export const renderOutboxPage = (mails: readonly Mail[], areSent: boolean) =>
  renderPlainPage({
    title: 'Outbox',
    style: STYLE,
    body: `<script>${KEEP_PATH}</script>
    <p>${areSent ? SENT : NOT_SENT}</p>
    ${mails.map(renderEntry).join('') || '<p>There are none yet.</p>'}`,
  });

export const renderLockedOutbox = () =>
  renderPlainPage({
    title: 'Outbox',
    style: STYLE,
    body: `<script>${GO_TO_PATH}</script>
    <p>Only whoever runs this service can read its emails. They open to a key, which lies in the file
      <code>${OUTBOX_KEY_FILE}</code> of the data folder. In a terminal, <code>npm start</code> prints an address
      that holds it too.</p>
    <form>
      <label>Key <input name="key" type="password" autocomplete="off" required autofocus></label> <button>Open</button>
    </form>`,
  });
