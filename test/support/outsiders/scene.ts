import { setImmediate as letOthersRun } from 'node:timers/promises';
import { createDice } from '#common/testing/dice.ts';
import { createElementId } from '#common/uid/createElementId.ts';
import { USER_ROLES } from '#common/users/userConstants.ts';
import { createAccount } from '#server/app/components/users/createAccount.ts';
import { hashCheaply } from '#server/testing/hashCheaply.ts';
import type { TestService } from '#server/testing/testService.ts';
import { connectSocket } from '#server/testing/testSocket.ts';
import { createAccessBook, type Holder } from './accessBook.ts';
import { createPieceReader, type Piece, type Pieces } from './pieces.ts';

async function createPerson({ stores, origin }: TestService, name: string, seed: number) {
  const email = `${name}${seed}@example.com`;
  const account = { givenName: name, familyName: '', email, subscribeToProductUpdates: false, education: 0 };
  const user = createAccount(stores, account, hashCheaply(name));
  stores.users.update(user._id, { isEmailVerified: true, flags: { disableInviteLimit: true } });
  const token = await stores.sessions.start(user._id, 'LOGIN', null, {});
  const clientId = stores.ids.nextClientId();
  // With the time in it, a guess would come right only now and then.
  const start = Date.now();
  let tick = 0;
  return {
    ...{ name, email, token, userId: user._id, homeId: user.rootBoardId ?? '' },
    ...(await connectSocket(origin, { userId: user._id, token })),
    newId: () => createElementId(clientId, ++tick, start),
  };
}

export type Person = Awaited<ReturnType<typeof createPerson>>;

/** A link as it was told to whoever has made it. */
export type Link = { id: string; aclId: string; boardId: string; isLocked: boolean };

/** Three people who work together, and Eve, who would like to know and to change more than she may. */
export async function createScene(service: TestService, seed: number) {
  const roll = createDice(seed * 7919);
  const readPieces = createPieceReader(service.stores);
  const [ann, bob, cy, eve] = await Promise.all(
    ['ann', 'bob', 'cy', 'eve'].map((name) => createPerson(service, name, seed)),
  );
  const links = new Map<string, Link>();
  const linksOfEve = new Set<string>();
  const state = { isLocked: false };

  const getOpenLinks = () =>
    [...linksOfEve].flatMap((id) => {
      const link = links.get(id);
      return link && !link.isLocked ? link.aclId : [];
    });
  const guest: Holder = {
    get links() {
      return getOpenLinks();
    },
  };
  const evesAccount: Holder = {
    get userId() {
      return state.isLocked ? undefined : eve.userId;
    },
    get links() {
      return state.isLocked ? [] : getOpenLinks();
    },
  };
  const toHolder = ({ userId }: Person): Holder => (userId === eve.userId ? evesAccount : { userId, links: [] });
  const book = createAccessBook([ann, bob, cy, eve].map(toHolder));
  let pieces: Pieces = new Map();

  /** Waits for what the service does afterwards, and notes what lies where by then. */
  async function settle(actor?: Person) {
    while (service.stores.db.get('SELECT 1 FROM chores')) await letOthersRun();
    pieces = readPieces();
    book.note(pieces, actor?.userId);
    return pieces;
  }
  await settle();
  for (const id of pieces.keys()) book.adopt(id);

  return {
    service,
    seed,
    roll,
    book,
    links,
    linksOfEve,
    eve,
    evesAccount,
    guest,
    people: [ann, bob, cy, eve],
    insiders: [ann, bob, cy],
    toHolder,
    settle,
    getPieces: () => pieces,
    pick: <Item>(items: readonly Item[]): Item | undefined => items[roll(items.length || 1)],
    list: (isWanted: (piece: Piece) => boolean) => [...pieces.values()].filter(isWanted),
    async lock() {
      const staff = await createPerson(service, 'staff', seed);
      service.stores.users.update(staff.userId, { role: USER_ROLES.ADMIN });
      await service.request(`admin/users/${eve.userId}/lock`, { token: staff.token, method: 'PUT', body: {} });
      staff.socket.close();
      state.isLocked = true;
    },
    close() {
      for (const { socket } of [ann, bob, cy, eve]) socket.close();
    },
  };
}

export type Scene = Awaited<ReturnType<typeof createScene>>;
