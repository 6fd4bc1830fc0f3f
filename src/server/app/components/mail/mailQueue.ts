import { randomUUID } from 'node:crypto';
import { setImmediate as letOthersRun } from 'node:timers/promises';
import type { Mail } from '#common/api/mailApi.ts';
import { APP_NAME } from '#common/config/clientConfig.ts';
import { DAY, HOUR, MINUTE, SECOND } from '#common/utils/timeUtil.ts';
import { createComplaint, toLine } from '#server/complaint.ts';
import { logFailure, repeat } from '../../backgroundWork.ts';
import type { Stores } from '../../serviceContext.ts';
import { isCodeOpen } from '../auth/mailedCodes.ts';
import { getsMessages } from '../users/getsMessages.ts';
import { MAX_CONNECTIONS, readMailServer } from './mailServer.ts';
import type { MailContent } from './renderMail.ts';

type QueuedMail = Pick<Mail, 'to' | 'subject' | 'html' | 'timestamp'> &
  Pick<MailContent, 'code' | 'endsAt'> & {
    text: string;
    messageId: string;
    /** Mail programs offer it beside the mail, and post to it. */
    unsubscribeLink?: string;
  };

type Row = { id: number; mail: string; tries: number };

/** What the library adds to its errors. */
type SendError = Error & { code?: string; command?: string; responseCode?: number };

const LONGEST_DELIVERY = 5 * MINUTE;
const LONGEST_PAUSE = HOUR;
/** A server that fails is asked more often: somebody may be waiting for the newest mail. */
const LONGEST_SERVER_PAUSE = 10 * MINUTE;
const GIVEN_UP_AFTER = 3 * DAY;
const TIME_TO_FINISH = 5 * SECOND;

const WORKING = { failures: 0, pauseEnd: 0 };

const getPause = (failures: number, longest: number) => Math.min(MINUTE * 2 ** (failures - 1), longest);

/** Anything else, such as a refused password or sender, concerns all mails. */
const isAboutMail = ({ code, command }: SendError) =>
  code === 'EMESSAGE' || (code === 'EENVELOPE' && command !== 'MAIL FROM');

const isFinal = (error: SendError) => isAboutMail(error) && !(error.responseCode && error.responseCode < 500);

/** Hands mails to the server at the address of the setting, and keeps each until it is taken. */
export function startMailQueue(stores: Pick<Stores, 'db' | 'codes' | 'users'>, setting?: string) {
  const { db } = stores;
  // What still waits when the setting goes would be old news once it is back.
  if (!setting) return void db.run('DELETE FROM mail_queue');

  const { sender, transport } = readMailServer(setting);
  // The library is loaded only where there is a mail server.
  const connecting = import('nodemailer').then(({ createTransport }) => createTransport(transport));
  const workers = new Set<Promise<void>>();
  let isClosed = false;
  let server = WORKING;
  const complaint = createComplaint('The mail server fails, so mails wait', 'The mail server takes mails again.');

  const remove = (id: number) => void db.run('DELETE FROM mail_queue WHERE id = ?', id);

  /**
   * Each try is noted before it is made. A mail that the server has taken just before a crash goes out once more at
   * most, and later; its id stays the same, by which mail programs know it.
   */
  const takeNext = () =>
    isClosed || Date.now() < server.pauseEnd
      ? undefined
      : db.get<Row>(
          `UPDATE mail_queue SET tries = tries + 1, next_try = ?1 + ?2
           WHERE id = (SELECT id FROM mail_queue WHERE next_try <= ?1 ORDER BY next_try, id) RETURNING id, mail, tries`,
          ...[Date.now(), 2 * LONGEST_DELIVERY],
        );

  const isPointless = ({ to, code, endsAt = Infinity }: QueuedMail) =>
    endsAt <= Date.now() ||
    !getsMessages(stores.users.getByEmail(to)) ||
    (code !== undefined && !isCodeOpen(stores, code));

  async function send({ to, subject, html, text, timestamp, messageId, unsubscribeLink }: QueuedMail) {
    const unsubscribing = unsubscribeLink && {
      'List-Unsubscribe': `<${unsubscribeLink}>`,
      'List-Unsubscribe-Post': 'List-Unsubscribe=One-Click',
    };
    await (await connecting).sendMail({
      from: { name: APP_NAME, address: sender },
      to: { name: '', address: to },
      ...{ subject, text, messageId, date: new Date(timestamp) },
      html: `<!doctype html><html lang="en"><body style="margin:0">${html}</body></html>`,
      headers: { 'Auto-Submitted': 'auto-generated', ...unsubscribing },
      signal: AbortSignal.timeout(LONGEST_DELIVERY),
    });
  }

  function noteServerFailure(error: Error) {
    // Several connections fail at once.
    if (isClosed || Date.now() < server.pauseEnd) return;
    complaint.make(error.message);
    const failures = server.failures + 1;
    server = { failures, pauseEnd: Date.now() + getPause(failures, LONGEST_SERVER_PAUSE) };
  }

  async function deliver({ id, tries, mail }: Row) {
    const queued: QueuedMail = JSON.parse(mail);
    if (isPointless(queued)) return remove(id);

    const error = await send(queued).then(
      () => undefined,
      (reason: SendError) => reason,
    );
    if (error && !isAboutMail(error)) noteServerFailure(error);
    else {
      server = WORKING;
      complaint.end();
    }
    if (!error) {
      stores.users.noteMail(queued.to, false);
      return remove(id);
    }

    if (isFinal(error) || queued.timestamp + GIVEN_UP_AFTER < Date.now()) {
      console.error(toLine(`The mail to ${queued.to} is given up: ${error.message}`));
      stores.users.noteMail(queued.to, true);
      return remove(id);
    }
    db.run('UPDATE mail_queue SET next_try = ? WHERE id = ?', Date.now() + getPause(tries, LONGEST_PAUSE), id);
  }

  async function deliverAllDue() {
    for (let row = takeNext(); row; row = takeNext()) {
      await deliver(row);
      await letOthersRun();
    }
  }

  function work() {
    if (isClosed || workers.size >= MAX_CONNECTIONS) return;
    const worker = deliverAllDue()
      .catch((error) => logFailure('Mails could not be sent', error))
      .then(() => void workers.delete(worker));
    workers.add(worker);
  }
  const stopLooking = repeat('Mails could not be sent', 5 * SECOND, work);

  return {
    add(mail: Omit<QueuedMail, 'messageId'>) {
      const messageId = `<${randomUUID()}@${sender.split('@')[1]}>`;
      const record = JSON.stringify({ ...mail, messageId });
      db.run('INSERT INTO mail_queue (mail, tries, next_try) VALUES (?, 0, ?)', record, mail.timestamp);
      // By then the transaction that makes the mail has ended, one way or the other.
      setImmediate(work);
    },

    /** Mails that are just being handed over have a moment to arrive. */
    async close() {
      isClosed = true;
      stopLooking();
      const connection = await connecting;
      const giveUp = setTimeout(() => connection.close({ force: true }), TIME_TO_FINISH);
      await Promise.all(workers);
      clearTimeout(giveUp);
      connection.close();
    },
  };
}

export type MailQueue = NonNullable<ReturnType<typeof startMailQueue>>;
