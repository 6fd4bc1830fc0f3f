import { CUSTOM_HTTP_HEADERS } from '#common/utils/http/httpConstants.ts';
import { getLiveActivityChannel, getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import { SOCKET_EVENT_NAMES } from '#common/utils/socket/socketConstants.ts';
import { connectSocket } from '#server/testing/testSocket.ts';
import { createGuesses } from './guesses.ts';
import { createHostileActions } from './hostileActions.ts';
import { createHostileRequests } from './hostileRequests.ts';
import { createPlainDeeds } from './plainDeeds.ts';
import type { Scene } from './scene.ts';

/** Eve's two windows, which listen to everything, and all that she sends. */
export async function createOutsider(scene: Scene) {
  const { service, roll, people, eve, links, linksOfEve, list } = scene;
  const guesses = createGuesses(scene);
  const makeHostileAction = createHostileActions(scene, guesses);
  const makePlainDeed = createPlainDeeds(scene, guesses);
  const makeRequest = createHostileRequests(scene, guesses);
  const elsewhere = await connectSocket(service.origin, eve);
  const joined = new Set<string>();
  const heard: object[] = [];
  const tokens = new Map<string, string>();

  async function findTokens() {
    for (const id of linksOfEve) {
      if (tokens.has(id) || !links.has(id)) continue;
      const { body } = await service.request<{ token?: string }>(`permissions/token/${id}`);
      if (body.token) tokens.set(id, body.token);
    }
    return [...tokens.values()];
  }

  const request = async (method: string, address: string, { body = '', isGuest = false } = {}) => {
    const tokensHeld = await findTokens();
    return fetch(`${service.origin}/${address}`, {
      ...{ method, body: body || undefined, redirect: 'manual' },
      headers: {
        'Content-Type': 'application/json',
        ...(!isGuest && { Authorization: `Bearer ${eve.token}` }),
        ...(tokensHeld.length > 0 && { [CUSTOM_HTTP_HEADERS.PERMISSION_TOKENS]: tokensHeld.join() }),
      },
    });
  };

  function listNewChannels() {
    const boardIds = list(({ type }) => type === 'BOARD').map(({ id }) => id);
    const channels = [
      ...boardIds.flatMap((id) => [id, getLiveActivityChannel(id)]),
      ...people.flatMap(({ userId }) => [userId, getPersonalUserChannel(userId)]),
    ].filter((channel) => !joined.has(channel));
    for (const channel of channels) joined.add(channel);
    return channels;
  }

  return {
    /** All that her windows have been told since the last time. */
    async listen() {
      const channels = listNewChannels();
      const told: object[] = [];
      for (const { socket, take } of [eve, elsewhere]) {
        if (channels.length > 0 && socket.connected)
          await socket.emitWithAck(SOCKET_EVENT_NAMES.UPDATE_CHANNELS, { joined: channels });
        told.push(...(await take()));
      }
      heard.push(...told);
      return JSON.stringify(told);
    },

    async act() {
      const isPlain = roll(3) === 0;
      const action = isPlain ? makePlainDeed() : makeHostileAction(heard);
      const sent = JSON.stringify(action);
      const { status, ...answer } = eve.socket.connected
        ? await eve.send({ ...action, tokens: await findTokens() })
        : { status: 401 };
      // She looks at once who else has what she has got hold of.
      const people = isPlain ? await request('GET', `api/elements/${guesses.getLastId()}/editors`) : undefined;
      return { sent, said: sent, status, answer: JSON.stringify(answer) + ((await people?.text()) ?? '') };
    },

    async ask(isGuest: boolean) {
      const { method, address, body, said } = makeRequest(isGuest);
      const response = await request(method, address, { body, isGuest });
      return { sent: body ?? '', said: `${method} ${said}`, status: response.status, answer: await response.text() };
    },

    close: () => void elsewhere.socket.close(),
  };
}
