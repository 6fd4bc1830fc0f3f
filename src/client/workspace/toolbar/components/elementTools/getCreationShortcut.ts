import { getElementTypeDefinition } from '#common/elements/elementRegistry.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';

/** The keys of a text such as "Ctrl+Alt+N" or "⌃⌘N". */
export const getCreationShortcut = (type: ElementType) =>
  getElementTypeDefinition(type)?.tooltip?.match(/\w+|[^+]/g) ?? undefined;
