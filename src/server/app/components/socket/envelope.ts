import { omit } from 'es-toolkit';
import type { Fields } from '../../http/input.ts';
import { flag, lenient, record, text, time } from '../../parsers.ts';

/** Fields that steer an action on its way here. In a receiver's store they would send it on, or hold it back. */
const TRANSPORT_FIELDS = [
  'sync',
  'tokens',
  'channels',
  'replay',
  'attempt',
  'bufferFlush',
  'monitoring',
  'emissionId',
  'partOf',
  'clientProcess',
  'mainProcess',
];

const parseEnvelope = record({
  type: text,
  deviceId: lenient(text),
  sessionId: lenient(text),
  timestamp: lenient(time),
  meta: lenient(record({ versionId: lenient(text), modifiedVersionId: lenient(text) })),
  updateType: lenient(text),
  silent: lenient(flag),
});

/**
 * What every relayed action keeps of the sender's. Who the sender is, only the connection says. The client id stays behind:
 * whoever learned it before anything is stored under it could take it.
 */
export const getRelayEnvelope = (action: Fields, userId: string) => ({
  ...parseEnvelope(action),
  user: { _id: userId },
  remote: true,
});

export const withoutEnvelope = (action: Fields): Fields => omit(action, [...TRANSPORT_FIELDS, 'user', 'remote']);
