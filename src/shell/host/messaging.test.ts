import { expect, it } from 'vitest';
import type { Delivery } from './bridge.ts';
import { createMessaging } from './messaging.ts';

function setUp() {
  const messaging = createMessaging();
  const sent: string[] = [];
  messaging.messages.answerSync('sync-request-state', () => sent);

  function send(type: string) {
    sent.push(type);
    messaging.messages.sendRemoteAction({ type });
  }

  /** A page knows what was in its state, and what is delivered under its number. */
  function loadPage() {
    const { documentNumber, value: known } = JSON.parse(messaging.answerSync('sync-request-state') ?? '');
    const take = (delivery: Delivery) => {
      if (delivery.documentNumber !== documentNumber) return;
      known.push(...delivery.actions.map((text) => JSON.parse(text).type));
    };
    return { known, listen: () => messaging.startDelivery(documentNumber, take) };
  }

  return { send, loadPage, sent };
}

it('gives a page every action once and in order, wherever its load falls between them', async () => {
  const { send, loadPage, sent } = setUp();
  send('before any page');
  const abandoned = loadPage();
  send('queued for a page that never listens');

  const page = loadPage();
  send('before it listens');
  abandoned.listen();
  await Promise.resolve();
  page.listen();
  send('first');
  send('second');
  await Promise.resolve();
  expect(page.known).toEqual(sent);

  send('not yet delivered at the reload');
  const reloaded = loadPage();
  reloaded.listen();
  send('last');
  await Promise.resolve();
  expect(reloaded.known).toEqual(sent);
});
