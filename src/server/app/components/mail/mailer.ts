import { escape as escapeHtml } from 'es-toolkit';
import type { Mail } from '#common/api/mailApi.ts';
import type { Database } from '../../../database/database.ts';

/** Plain texts throughout. The button leads to a path of this service. */
export type MailContent = { subject: string; paragraphs: string[]; button: { label: string; path: string } };

const KEPT_MAILS = 500;

const renderMail = ({ paragraphs, button }: MailContent, link: string) =>
  [
    ...paragraphs.map((text) => `<p>${escapeHtml(text).replaceAll('\n', '<br>')}</p>`),
    `<p><a href="${escapeHtml(link)}">${escapeHtml(button.label)}</a></p>`,
  ].join('\n');

/**
 * Mails are not delivered but kept in an outbox. Their links name the address that the service listens at,
 * never the host of a request: whoever asks for a reset link could choose that.
 */
export const createMailer = (db: Database, getAppOrigin: () => string) => ({
  send(to: string, content: MailContent) {
    const link = getAppOrigin() + content.button.path;
    const mail = {
      to,
      subject: content.subject,
      html: renderMail(content, link),
      links: [link],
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
