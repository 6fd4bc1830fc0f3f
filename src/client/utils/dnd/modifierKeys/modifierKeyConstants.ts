export const DRAG_MODIFIER_KEYS_SET = 'DRAG_MODIFIER_KEYS_SET';

export const MODIFIER_KEYS_NAMES = ['ctrlKey', 'shiftKey', 'altKey', 'metaKey'] as const;

export type ModifierKeys = Record<(typeof MODIFIER_KEYS_NAMES)[number], boolean>;
