import { hasCommandModifier, hasShiftKey } from '../../utils/keyboard/keyboardUtility.ts';

export const SelectionMode = { SINGLE: 'SINGLE', MULTIPLE: 'MULTIPLE', RANGE: 'RANGE' } as const;
export type SelectionMode = (typeof SelectionMode)[keyof typeof SelectionMode];

type Modifiers = Parameters<typeof hasShiftKey>[0];

export function getEventSelectionMode(event?: Modifiers): SelectionMode {
  if (hasShiftKey(event)) return SelectionMode.RANGE;
  return hasCommandModifier(event) ? SelectionMode.MULTIPLE : SelectionMode.SINGLE;
}

export const isAttemptingMultiSelect = (event?: Modifiers) => getEventSelectionMode(event) !== SelectionMode.SINGLE;
