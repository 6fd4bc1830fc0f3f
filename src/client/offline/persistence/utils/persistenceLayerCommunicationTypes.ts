import type { CacheOperation } from '#client/cache/utils/cacheOperationTypes.ts';
import type { CurrentBoardIdAction } from '#client/currentBoard/currentBoardIdActions.ts';
import type { DebugSettings } from '#client/debug/debugUtil.ts';
import type { SelectorsCacheUpdateAction } from '#client/reducers/cache/selectorsCacheReducer.ts';
import type { QVElement } from '#common/elements/elementModel.ts';

export const PersistenceLayerMessageType = {
  INITIALISE_WORKER: 'INITIALISE_WORKER',
  ACTION: 'ACTION',
  FETCH_BOARDS_REQUEST: 'FETCH_BOARDS_REQUEST',
  FETCH_BOARDS_RESPONSE: 'FETCH_BOARDS_RESPONSE',
  FETCH_BOARDS_ERROR: 'FETCH_BOARDS_ERROR',
  FLUSH_REQUEST: 'FLUSH_REQUEST',
  FLUSH_RESPONSE: 'FLUSH_RESPONSE',
} as const;

type MessageType = keyof typeof PersistenceLayerMessageType;
type Message<Type extends MessageType, Payload> = { type: Type; payload: Payload };
type Exchange<Type extends MessageType, Payload> = Message<Type, Payload> & { requestId: string };

export type PersistenceLayerAction = CacheOperation<QVElement> | CurrentBoardIdAction;

export type FetchBoardsRequest = Exchange<'FETCH_BOARDS_REQUEST', { boardIds: string[] }>;

export type MessageToWorker =
  | Message<'INITIALISE_WORKER', { debugSettings: DebugSettings; filesOrigin?: string }>
  | Message<'ACTION', PersistenceLayerAction>
  | FetchBoardsRequest
  | { type: 'FLUSH_REQUEST'; requestId: string };

export type WorkerAnswer =
  | Exchange<'FETCH_BOARDS_RESPONSE', { boardIds: string[]; elements: QVElement[] }>
  | Exchange<'FETCH_BOARDS_ERROR', { boardIds: string[]; error: unknown }>
  | Exchange<'FLUSH_RESPONSE', { isComplete: boolean }>;

export type MessageToWindow = { type: 'ACTION'; action: SelectorsCacheUpdateAction } | WorkerAnswer;
