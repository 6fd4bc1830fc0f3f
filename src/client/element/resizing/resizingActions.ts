import { ELEMENT_RESIZING_END, ELEMENT_RESIZING_START } from './resizingConstants.ts';

export const startElementResizing = (elementId: string) => ({ type: ELEMENT_RESIZING_START, elementId }) as const;
export const endElementResizing = () => ({ type: ELEMENT_RESIZING_END }) as const;

export type ResizingAction = ReturnType<typeof startElementResizing | typeof endElementResizing>;
