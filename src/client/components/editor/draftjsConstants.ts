/**
 * String values that Draft.js itself defines for handler results, key commands and entity
 * mutability, with `as const` keeping their literal types.
 */
export const HANDLER_RETURN_VALUES = { handled: 'handled', notHandled: 'not-handled' } as const;

export const DRAFT_COMMANDS = { BACKSPACE: 'backspace', DELETE: 'delete' } as const;

export const DRAFT_ENTITY_MUTABILITY = { MUTABLE: 'MUTABLE', IMMUTABLE: 'IMMUTABLE', SEGMENTED: 'SEGMENTED' } as const;
