import type { PushSubscription, RequestDetails } from 'web-push';
import type { DesktopNotification } from '#common/notifications/desktopNotification.ts';
import { attempt } from '../../backgroundWork.ts';
import type { Stores } from '../../serviceContext.ts';
import { createTurns } from '../../turns.ts';
import { safePost } from '../media/safeFetch.ts';
import { getsMessages } from '../users/getsMessages.ts';

/** Some push services take no sender without an address, nor one on this machine. */
const CONTACT = 'mailto:support@quorvine.example';

const GONE: (number | undefined)[] = [404, 410];

/** Hands messages to the push services of the browsers in which people are signed in. */
export function createPushSender({ db, users, pushKeys }: Pick<Stores, 'db' | 'users' | 'pushKeys'>) {
  const turns = createTurns();

  /** Throws for a subscription that nothing can be encrypted for. */
  async function encrypt(subscription: PushSubscription, message: DesktopNotification) {
    // The library is loaded as late as this, because most services never push.
    const { generateRequestDetails } = await import('web-push');
    const vapidDetails = { subject: CONTACT, ...pushKeys };
    return generateRequestDetails(subscription, JSON.stringify(message), { vapidDetails });
  }

  async function post({ endpoint, headers, body }: RequestDetails) {
    // Without a network the push is dropped. The notification waits in the application.
    const status = await safePost(endpoint, { headers, body }).catch(() => undefined);
    if (!GONE.includes(status)) return;
    attempt('A push subscription could not be removed', () =>
      db.run('DELETE FROM push_subscriptions WHERE address = ?', endpoint),
    );
  }

  return {
    encrypt,
    post,

    /** One after another for each person: a push service that does not answer holds up nobody else. */
    send(userId: string, message: DesktopNotification) {
      if (!getsMessages(users.get(userId))) return;
      const subscriptions = db.all<{ record: string }>(
        `SELECT record FROM push_subscriptions WHERE user_id = ? AND type = 'WEB'`,
        userId,
      );
      if (subscriptions.length === 0) return;
      const sendTo = async ({ record }: { record: string }) => post(await encrypt(JSON.parse(record), message));
      turns.take(userId, async () => void (await Promise.allSettled(subscriptions.map(sendTo))));
    },
  };
}

export type PushSender = ReturnType<typeof createPushSender>;
