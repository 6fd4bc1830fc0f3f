// The service's own rules and data, reached over lines that are as slow as the dice say, and that a test cuts.

import { mkdtempSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { createSocketClient, SocketClient, SocketClientOptions } from '#client/utils/socket/socketClient.ts';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import { createServerVersionId } from '#common/elements/utils/elementVersionComparisonUtils.ts';
import type { Roll } from '#common/testing/dice.ts';
import type { SocketChannel } from '#common/utils/socket/socketChannels.ts';
import { SOCKET_EVENT_NAMES } from '#common/utils/socket/socketConstants.ts';
import type { ChannelsUpdate, SocketAcknowledgement } from '#common/utils/socket/socketTypes.ts';
import { boardRoutes } from '#server/app/components/boards/boardRoutes.ts';
import { initialiseElementTypes } from '#server/app/components/elements/initialiseElementTypes.ts';
import { createPresenceRegistry } from '#server/app/components/presence/presenceRegistry.ts';
import type { Session } from '#server/app/components/sessions/sessionStore.ts';
import type { Relay } from '#server/app/components/socket/actionHandler.ts';
import { answerEmission, describeFailure } from '#server/app/components/socket/emissionRounds.ts';
import { createReceiver, createRightsView } from '#server/app/components/socket/receiver.ts';
import type { JsonText, UserCall } from '#server/app/http/route.ts';
import { openStores } from '#server/app/serviceContext.ts';

type Connection = {
  session: Session;
  onAction: SocketClientOptions['onAction'];
  onLoss(): void;
  /** The channels that the window has asked for. Until it has, it hears of all boards that it may read. */
  channels?: Set<SocketChannel>;
  /** When the last message arrives, each way. */
  arrival: { up: number; down: number };
};

const getSession = (userId: string) => ({ sid: userId, userId }) as Session;

const copy = <Value>(value: Value): Value => JSON.parse(JSON.stringify(value));

const ALL_CHANNELS = { has: () => true } as unknown as Set<SocketChannel>;

export function openSteppedService(roll: Roll) {
  initialiseElementTypes();
  const dataDir = mkdtempSync(join(tmpdir(), 'quorvine-test-'));
  const stores = openStores(dataDir);
  // Nobody cuts the power here, and waiting for the disk takes a third of the time.
  stores.db.get('PRAGMA synchronous = OFF');
  const presence = createPresenceRegistry(
    () => {},
    () => false,
  );
  const connections = new Set<Connection>();
  const cutUserIds = new Set<string>();

  const getDelay = () => (roll(8) === 0 ? 20 + roll(400) : 2 + roll(30));

  /** Passes messages on in order, and only while the connection stands. */
  function pass(connection: Connection, way: 'up' | 'down', deliver: () => void) {
    const { arrival } = connection;
    arrival[way] = Math.max(arrival[way], Date.now() + getDelay());
    setTimeout(() => {
      if (connections.has(connection)) deliver();
    }, arrival[way] - Date.now());
  }

  function tell(relay: Relay, sender: Connection) {
    const view = createRightsView(stores);
    for (const connection of connections) {
      const receiver = createReceiver(view, {
        session: connection.session,
        channels: connection.channels ?? ALL_CHANNELS,
      });
      const action = relay({ ...receiver, isSender: connection === sender });
      const sent = action && copy({ ...action, remote: true });
      if (sent) pass(connection, 'down', () => connection.onAction(sent as unknown as AppAction));
    }
  }

  function apply(connection: Connection, payload: Record<string, unknown>): SocketAcknowledgement {
    try {
      const { relays, acknowledgement, settle } = answerEmission(payload, stores, presence, connection.session);
      settle?.();
      for (const relay of relays) tell(relay, connection);
      return acknowledgement;
    } catch (error) {
      return describeFailure(error);
    }
  }

  function updateChannels(connection: Connection, payload: object) {
    const { joined, left } = payload as ChannelsUpdate;
    const kept = [...(connection.channels ?? [])].filter((channel) => !left.includes(channel));
    connection.channels = new Set([...kept, ...joined]);
  }

  const createClient: typeof createSocketClient = ({ userId, onConnect, onDisconnect, onAction }): SocketClient => {
    let connection: Connection | undefined;
    let isClosed = false;
    const retry = () => setTimeout(connect, 200 + roll(800));

    function onLoss() {
      if (connection) presence.disconnect(connection.session);
      connection = undefined;
      setTimeout(() => {
        if (isClosed) return;
        onDisconnect('transport close');
        retry();
      }, roll(300));
    }
    function connect() {
      if (isClosed || connection) return;
      if (cutUserIds.has(userId)) return retry();
      connection = { session: getSession(userId), onAction, onLoss, arrival: { up: 0, down: 0 } };
      connections.add(connection);
      presence.connect(connection.session);
      onConnect();
    }

    setTimeout(connect);
    return {
      emit(event, payload, answer) {
        const current = connection;
        if (!current) return;
        if (event === SOCKET_EVENT_NAMES.UPDATE_CHANNELS)
          return pass(current, 'up', () => updateChannels(current, payload));
        const sent = copy(payload) as Record<string, unknown>;
        pass(current, 'up', () => {
          const acknowledgement = apply(current, sent);
          pass(current, 'down', () => answer?.(acknowledgement));
        });
      },
      connect,
      close() {
        isClosed = true;
        if (connection) connections.delete(connection);
      },
    };
  };

  /** Answers the requests for boards, in place of the global `fetch`. */
  async function fetch(address: string, { headers }: { headers: Headers }) {
    const userId = headers.get('authorization')?.replace('Bearer ', '') ?? '';
    const travel = async () => {
      if (!cutUserIds.has(userId)) await new Promise((resolve) => setTimeout(resolve, getDelay()));
      if (cutUserIds.has(userId)) throw new TypeError('Failed to fetch');
    };
    await travel();
    const { pathname, searchParams } = new URL(address, 'http://service');
    const route = boardRoutes.find(({ path }) => pathname.endsWith(`/${path}`));
    if (!route) return new Response('', { status: 404 });

    const answerHeaders = new Headers();
    const session = getSession(userId);
    const answer = route.handle({
      ...stores,
      query: Object.fromEntries(searchParams),
      session,
      holder: stores.permissionTokens.getHolder(session),
      setHeaders(values: object) {
        for (const [name, value] of Object.entries(values)) answerHeaders.set(name, String(value));
      },
    } as unknown as UserCall) as JsonText;
    await travel();
    return new Response(answer.text, { headers: answerHeaders });
  }

  return {
    stores,
    createClient,
    fetch,
    /** What is on its way is lost. */
    cut(userId: string) {
      cutUserIds.add(userId);
      for (const connection of connections) {
        if (connection.session.userId !== userId) continue;
        connections.delete(connection);
        connection.onLoss();
      }
    },
    mend: (userId: string) => cutUserIds.delete(userId),
    /** The smaller copies of a picture, which the service adds in nobody's name. */
    completePicture(id: string) {
      const element = stores.elements.get(id);
      if (!element?.content?.image) return;
      const changes = { image: { ...element.content.image, regular: `${id}-small.png` } };
      const versionId = createServerVersionId(element.meta?.versionId);
      const content = { ...element.content, ...changes };
      stores.elements.save({ ...element, content, meta: { ...element.meta, versionId } });
      const action = {
        type: ELEMENT_UPDATE,
        updates: [{ id, changes, meta: { versionId } }],
        silent: true,
        remote: true,
      };
      for (const connection of connections)
        pass(connection, 'down', () => connection.onAction(copy(action) as unknown as AppAction));
    },
    async close() {
      presence.close();
      await stores.searchThread.close();
      await stores.searchIndex.close();
      stores.db.close();
      await rm(dataDir, { recursive: true, force: true });
    },
  };
}

export type SteppedService = ReturnType<typeof openSteppedService>;
