import { randomString } from '#common/uid/randomString.ts';
import { createTimestamp } from '#common/uid/timestamp.ts';

const RANDOM_LENGTH = 5;

const createId = (prefix: string) => `${prefix}-${createTimestamp(Date.now())}${randomString(RANDOM_LENGTH)}`;

export const createDeviceId = () => createId('qdid');
export const createSessionId = () => createId('qsid');
