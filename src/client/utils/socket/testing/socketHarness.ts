import { createRecordKeeper, type RecordShelf } from '#client/offline/unsaved/recordKeeper.ts';
import { createMemoryShelf } from '#client/offline/unsaved/testing/memoryShelf.ts';
import { createAppStore } from '#client/store/createAppStore.ts';
import type { AppMiddleware } from '#client/store/storeTypes.ts';
import { createThunkMiddleware } from '#client/store/thunkMiddleware.ts';
import { setCurrentUser } from '#client/user/currentUserActions.ts';
import type { AppAction } from '#common/actions/actionTypes.ts';
import type { UserRecord } from '#common/users/userModel.ts';
import type { SocketAcknowledgement } from '#common/utils/socket/socketTypes.ts';
import { SocketManager } from '../SocketManager.ts';
import type { SocketClient, SocketClientOptions } from '../socketClient.ts';
import { createSocketMiddleware } from '../socketMiddleware.ts';
import { type Emission, socketSendBuffer } from '../socketSendBuffer.ts';

export const createMemoryBuffer = (shelf: RecordShelf = createMemoryShelf()) =>
  socketSendBuffer(createRecordKeeper(shelf));

type Sent = { payload: Emission; answer?: (acknowledgement: SocketAcknowledgement) => void };

/** A store with a socket manager whose line the test works by hand. */
export function createSocketHarness(shelf = createMemoryShelf()) {
  const lines: (SocketClientOptions & { isClosed: boolean })[] = [];
  const sent: Sent[] = [];
  const channelUpdates: object[] = [];
  const dispatched: AppAction[] = [];

  function createClient(options: SocketClientOptions): SocketClient {
    const line = { ...options, isClosed: false };
    lines.push(line);
    return {
      emit(eventName, payload, answer) {
        if (eventName === 'action') sent.push({ payload: payload as Emission, answer });
        else channelUpdates.push(payload);
      },
      connect() {},
      close() {
        line.isClosed = true;
      },
    };
  }

  const record: AppMiddleware = () => (next) => (action) => {
    dispatched.push(action);
    return next(action);
  };
  const manager = new SocketManager(() => createMemoryBuffer(shelf), { createClient });
  const store = createAppStore([createThunkMiddleware({}), record, createSocketMiddleware(manager)]);
  manager.subscribeToStore(store);

  const signIn = (_id: string) => store.dispatch(setCurrentUser({ _id, clientId: 'abcdef' } as UserRecord));
  return { store, shelf, lines, sent, channelUpdates, dispatched, signIn };
}
