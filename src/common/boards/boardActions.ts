import { BOARD_CANVAS_ORDER_LOAD } from './boardConstants.ts';

export const boardCanvasOrderLoad = ({ canvasOrder }: { canvasOrder?: Record<string, unknown> }) =>
  ({ type: BOARD_CANVAS_ORDER_LOAD, canvasOrder }) as const;
