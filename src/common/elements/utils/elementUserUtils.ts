import { SYSTEM_USER_ID } from '../../users/userConstants.ts';
import type { MaybeElement } from '../elementModel.ts';
import { getCreator, getModifiedBy } from './elementPropertyUtils.ts';

type MaybeUserId = string | null | undefined;

export const isElementLastModifiedByUser = (userId: MaybeUserId, element: MaybeElement) =>
  !!userId && getModifiedBy(element) === userId;

export const isElementCreatedByUser = (userId: MaybeUserId, element: MaybeElement) =>
  !!userId && getCreator(element) === userId;

/** Whether an element is a user's own, and not what a new account is seeded with. */
export const isElementRealContent = (element: MaybeElement) => !isElementCreatedByUser(SYSTEM_USER_ID, element);
