import { compact, escape as escapeHtml } from 'es-toolkit';
import type { Mail } from '#common/api/mailApi.ts';
import type { Database } from '../../../database/database.ts';

/** Plain texts throughout. The button leads to a path of this service, or to an address on its files' origin. */
export type MailContent = {
  subject: string;
  paragraphs: string[];
  button: { label: string; path: string };
  unsubscribePath?: string;
};

const KEPT_MAILS = 500;

const renderMail = ({ paragraphs, button }: MailContent, link: string, unsubscribeLink?: string) =>
  [
    ...paragraphs.map((text) => `<p>${escapeHtml(text).replaceAll('\n', '<br>')}</p>`),
    `<p><a href="${escapeHtml(link)}">${escapeHtml(button.label)}</a></p>`,
    ...(unsubscribeLink ? [`<p><small><a href="${escapeHtml(unsubscribeLink)}">Unsubscribe</a></small></p>`] : []),
  ].join('\n');

/**
 * Mails are not delivered but kept in an outbox. Their links name the address that the service listens at,
 * never the host of a request: whoever asks for a reset link could choose that.
 */
export const createMailer = (db: Database, getAppOrigin: () => string) => ({
  send(to: string, content: MailContent) {
    const link = new URL(content.button.path, getAppOrigin()).href;
    const unsubscribeLink = content.unsubscribePath && getAppOrigin() + content.unsubscribePath;
    const mail = {
      to,
      subject: content.subject,
      html: renderMail(content, link, unsubscribeLink),
      links: compact([link, unsubscribeLink]),
      timestamp: Date.now(),
    };
    db.transaction(() => {
      db.run('INSERT INTO outbox (record) VALUES (?)', JSON.stringify(mail));
      db.run('DELETE FROM outbox WHERE id <= last_insert_rowid() - ?', KEPT_MAILS);
    });
  },

  /** Newest first. */
  getSent: (): Mail[] =>
    db
      .all<{ id: number; record: string }>('SELECT id, record FROM outbox ORDER BY id DESC')
      .map(({ id, record }) => ({ id, ...JSON.parse(record) })),
});

export type Mailer = ReturnType<typeof createMailer>;
