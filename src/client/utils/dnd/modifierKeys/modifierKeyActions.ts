import { DRAG_MODIFIER_KEYS_SET, type ModifierKeys } from './modifierKeyConstants.ts';

export const setDragModifierKeys = (modifierKeys: ModifierKeys) =>
  ({ type: DRAG_MODIFIER_KEYS_SET, modifierKeys }) as const;

export type ModifierKeyAction = ReturnType<typeof setDragModifierKeys>;
