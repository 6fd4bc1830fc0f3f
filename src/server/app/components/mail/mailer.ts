import { compact } from 'es-toolkit';
import type { Mail } from '#common/api/mailApi.ts';
import type { Database } from '../../../database/database.ts';
import { type MailContent, renderMail } from './renderMail.ts';

const KEPT_MAILS = 500;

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
