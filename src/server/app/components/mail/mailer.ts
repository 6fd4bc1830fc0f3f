import { compact } from 'es-toolkit';
import type { Mail } from '#common/api/mailApi.ts';
import type { Stores } from '../../serviceContext.ts';
import { getsMessages } from '../users/getsMessages.ts';
import type { MailQueue } from './mailQueue.ts';
import { type MailContent, renderMail, renderPlainMail } from './renderMail.ts';

const KEPT_MAILS = 500;

/**
 * The outbox keeps the latest mails, whether there is a queue that sends them or not. Their links name the address that
 * the service listens at, never the host of a request: whoever asks for a reset link could choose that.
 */
export const createMailer = (
  { db, users }: Pick<Stores, 'db' | 'users'>,
  getAppOrigin: () => string,
  queue?: Pick<MailQueue, 'add'>,
) => ({
  send(to: string, content: MailContent) {
    if (!getsMessages(users.getByEmail(to))) return;
    const { subject, code, endsAt, unsubscribePath } = content;
    const link = new URL(content.button.path, getAppOrigin()).href;
    const unsubscribeLink = unsubscribePath && getAppOrigin() + unsubscribePath;
    const mail = { to, subject, html: renderMail(content, link, unsubscribeLink), timestamp: Date.now() };
    db.transaction(() => {
      db.run(
        'INSERT INTO outbox (record) VALUES (?)',
        JSON.stringify({ ...mail, links: compact([link, unsubscribeLink]) }),
      );
      db.run('DELETE FROM outbox WHERE id <= last_insert_rowid() - ?', KEPT_MAILS);
      queue?.add({ ...mail, text: renderPlainMail(content, link, unsubscribeLink), unsubscribeLink, code, endsAt });
    });
  },

  /**
   * For an account that is erased. Invitations to an address that somebody has only signed up with stay, since they are
   * meant for its owner.
   */
  forget(email: string, { keepsInvitations }: { keepsInvitations: boolean }) {
    const kept = keepsInvitations ? '%?inviteCode=%' : '';
    db.run(
      "DELETE /* goes through all */ FROM outbox WHERE record ->> '$.to' = ? AND record ->> '$.links' NOT LIKE ?",
      email,
      kept,
    );
    db.run("DELETE FROM mail_queue WHERE mail ->> '$.to' = ? AND mail ->> '$.text' NOT LIKE ?", email, kept);
  },

  /** Newest first. */
  getSent: (): Mail[] =>
    db
      .all<{ id: number; record: string }>('SELECT /* goes through all */ id, record FROM outbox ORDER BY id DESC')
      .map(({ id, record }) => ({ id, ...JSON.parse(record) })),
});

export type Mailer = ReturnType<typeof createMailer>;
