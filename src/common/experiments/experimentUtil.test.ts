import { expect, it } from 'vitest';
import { ExperimentMatchStatus, getIsExperimentMatchedToUser } from './experimentUtil.ts';

const FIRST_TEN = { userGroupEnabled: true, userGroupMin: 0, userGroupMax: 9 };

it.each([
  [{ archived: true }, { flags: { trial: true } }, 'DISABLED_ARCHIVED'],
  [{ globalEnabled: true }, { flags: { trial: false } }, 'DISABLED_USER_FLAG'],
  [{}, { flags: { trial: 'true' } }, 'DISABLED'],
  [{ ...FIRST_TEN, staffEnabled: true }, { _id: '00000000', role: 'ADMIN' }, 'ENABLED_STAFF'],
  [FIRST_TEN, { _id: '0000006d' }, 'ENABLED_USER_GROUP'],
  [FIRST_TEN, { _id: '0000006e' }, 'DISABLED'],
  [FIRST_TEN, { _id: 'guest' }, 'DISABLED'],
  [FIRST_TEN, {}, 'DISABLED'],
] as const)('matches %j to %j as %s', (fields, user, status) => {
  expect(getIsExperimentMatchedToUser({ _id: 'trial', title: '', ...fields }, user)).toEqual([
    status.startsWith('ENABLED'),
    ExperimentMatchStatus[status],
  ]);
});
