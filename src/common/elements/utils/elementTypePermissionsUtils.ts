/*
 * Chooses the permission needed to edit or save a subject and tests a permission value against it.
 * Feedback subjects need only the feedback permission for both; everything else needs write to
 * edit and save to save.
 */
import { ACCESS_BITS } from '../../permissions/permissionBitsConstants.ts';
import { hasPermission, type PermissionValue } from '../../permissions/permissionUtil.ts';
import { ElementUpdateType } from '../elementConstants.ts';
import type { MaybeElement } from '../elementModel.ts';
import { ElementType } from '../elementTypes.ts';
import { getElementType } from './elementPropertyUtils.ts';

/** An element, an element type or an update type. */
type Subject = MaybeElement | string;

/**
 * Holds element types and update types side by side, which works because getElementType returns a
 * bare text unchanged. A subject without a type is not in the set and so falls under the stricter
 * permissions.
 */
const FEEDBACK_SUBJECTS = new Set<string | undefined>([
  ElementType.COMMENT_THREAD_TYPE,
  ElementType.ANNOTATION_TYPE,
  ElementUpdateType.REACTION,
  ElementUpdateType.TOGGLE_REACTION,
]);

const isFeedback = (subject: Subject) => FEEDBACK_SUBJECTS.has(getElementType(subject));

const getRequiredEditPermission = (subject: Subject) =>
  isFeedback(subject) ? ACCESS_BITS.FEEDBACK : ACCESS_BITS.WRITE;

export const getRequiredSavePermission = (subject: Subject) =>
  isFeedback(subject) ? ACCESS_BITS.FEEDBACK : ACCESS_BITS.SAVE;

export const validateElementTypeEditPermission = (permissions: PermissionValue, subject: Subject) =>
  hasPermission(getRequiredEditPermission(subject), permissions);

export const validateElementTypeSavePermission = (permissions: PermissionValue, subject: Subject) =>
  hasPermission(getRequiredSavePermission(subject), permissions);
