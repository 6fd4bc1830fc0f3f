import { expect, it } from 'vitest';
import { ACCESS_BITS, PERMISSION_VALUES } from './permissionConstants.ts';
import {
  hasPermission,
  isAccessDenied,
  isBlocked,
  isFeedbackOnlyAccess,
  isFullAccess,
  isOwner,
  isPublicAclId,
  isReadOnly,
  permissionNameList,
} from './permissionUtil.ts';
import { getBoardUrl, getPermissionIdFromUrlString } from './urlPermissionUtils.ts';

const kinds = { isAccessDenied, isBlocked, isReadOnly, isFeedbackOnlyAccess, isFullAccess, isOwner };

it.each([
  [PERMISSION_VALUES.READ_ONLY, 'isReadOnly', 'READ'],
  [PERMISSION_VALUES.READ_AND_FEEDBACK, 'isFeedbackOnlyAccess', 'READ FEEDBACK'],
  [PERMISSION_VALUES.FULL_ACCESS, 'isFullAccess', 'READ WRITE SAVE PERMISSIONS FEEDBACK'],
  [PERMISSION_VALUES.OWNER, 'isFullAccess isOwner', 'READ WRITE SAVE PERMISSIONS FEEDBACK OWNER'],
  [PERMISSION_VALUES.SPAM_REMOVAL, 'isAccessDenied isBlocked', 'BLOCKED'],
  [ACCESS_BITS.BLOCKED | 31, 'isAccessDenied isBlocked', 'BLOCKED'],
  [0, 'isAccessDenied', ''],
  [undefined, 'isAccessDenied', ''],
  [2, '', 'WRITE'],
  [5, 'isReadOnly', 'READ SAVE PERMISSIONS'],
  [11, '', 'READ WRITE FEEDBACK'],
  [13, '', 'READ SAVE PERMISSIONS FEEDBACK'],
])('classifies the value %s as "%s" with the bits "%s"', (value, expectedKinds, bitNames) => {
  const passed = Object.entries(kinds).filter(([, test]) => test(value));
  expect(passed.map(([name]) => name).join(' ')).toBe(expectedKinds);
  expect(permissionNameList(value).join(' ')).toBe(bitNames);
});

it('needs every bit of a mask', () => {
  expect([1, 3, undefined].map((value) => hasPermission(3, value))).toEqual([false, true, false]);
});

it.each([
  ['p_Abc0123456789z', true],
  ['p_Abc0123456789', false],
  ['p_Abc0123456789zz', false],
  ['P_Abc0123456789z', false],
  ['p_Abc_123456789z', false],
  [undefined, false],
])('takes %s for a public ACL id: %s', (id, expected) => {
  expect(isPublicAclId(id)).toBe(expected);
});

it.each([
  [getBoardUrl({ boardId: 'b', permissionId: 'link' }), 'link'],
  [getBoardUrl({ boardId: 'b', permissionId: '' }), null],
  ['https://example.test/b/title?q=a?b&p=link#part', 'link'],
  ['/b#part?p=link', null],
  [undefined, null],
])('finds in %s the permission id %s', (url, expected) => {
  expect(getPermissionIdFromUrlString(url)).toBe(expected);
});
