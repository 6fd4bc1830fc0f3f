import { ATTACH_MODE_END, ATTACH_MODE_START, type AttachModeType } from './attachModeConstants.ts';

export const startAttachMode = (hoveredElementId: string, attachModeType: AttachModeType) =>
  ({ type: ATTACH_MODE_START, hoveredElementId, attachModeType }) as const;

export const endAttachMode = (hoveredElementId: string) => ({ type: ATTACH_MODE_END, hoveredElementId }) as const;

export type AttachModeAction = ReturnType<typeof startAttachMode | typeof endAttachMode>;
