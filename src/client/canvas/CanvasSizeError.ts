import { BOARD_ERROR } from '#common/error/errorConstants.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { RefusedEditError } from '../element/actions/RefusedEditError.ts';

type CanvasSizeErrorOptions = {
  friendlyMessage: string;
  tip?: string;
  details: { position: Point; min?: Point; max?: Point };
};

export class CanvasSizeError extends RefusedEditError {
  override readonly name = 'CanvasSizeError';
  readonly code = BOARD_ERROR.CANVAS_SIZE;
  readonly friendlyMessage: string;
  readonly tip: string | undefined;
  readonly details: CanvasSizeErrorOptions['details'];

  constructor(message: string | undefined, { friendlyMessage, tip, details }: CanvasSizeErrorOptions) {
    super(message ?? 'Canvas size error');
    this.friendlyMessage = friendlyMessage;
    this.tip = tip;
    this.details = details;
  }
}
