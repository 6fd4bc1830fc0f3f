import { sumBy } from 'es-toolkit';
import { getEditorJsonContentLines } from '#common/documentEditor/richContentQueries.ts';

const CHARACTERS_PER_LINE = 70;
const LINE_HEIGHT_GU = 2;
const IDEAL_HEIGHT_DIFFERENCE_THRESHOLD = 50;
const MODAL_MARGIN_GU = 20;
const MODAL_MIN_WIDTH = 350;
const MODAL_MIN_HEIGHT = 500;
const DEFAULT_TOOLBAR_SIZE = 80;
const DEFAULT_GRID_SIZE = 10;

const CAPTION_PADDING_BY_GRID_SIZE: Partial<Record<number, number>> = { 8: 31, 9: 35 };
const getCaptionPadding = (gridSize: number) => CAPTION_PADDING_BY_GRID_SIZE[gridSize] ?? 39;

/** An estimate in pixels, for a caption of plain or rich text that is not drawn yet. */
export function getProjectedCaptionHeight(caption: unknown, gridSize: number) {
  if (!caption) return 0;
  const lines = typeof caption === 'string' ? caption.split('\n') : getEditorJsonContentLines(caption);
  const lineCount = sumBy(lines, (line) => Math.ceil(line.length / CHARACTERS_PER_LINE));
  return lineCount * LINE_HEIGHT_GU * gridSize + getCaptionPadding(gridSize);
}

type ModalLayout = {
  windowWidth: number;
  windowHeight: number;
  imageWidth: number;
  imageHeight: number;
  /** The last layout's `idealModalHeight`: a height close to it snaps to it, so that the modal does not jump. */
  idealHeight?: number | null;
  caption?: unknown;
  footerSize?: number;
  modalMarginGU?: number;
  modalMinWidth?: number;
  modalMinHeight?: number;
  gridSize?: number;
};

/** Fits a picture and its caption into the window. It is not enlarged, and the minimums win over the window. */
export function getElementModalSize({
  windowWidth,
  windowHeight,
  imageWidth,
  imageHeight,
  idealHeight,
  caption,
  footerSize = DEFAULT_TOOLBAR_SIZE,
  modalMarginGU = MODAL_MARGIN_GU,
  modalMinWidth = MODAL_MIN_WIDTH,
  modalMinHeight = MODAL_MIN_HEIGHT,
  gridSize = DEFAULT_GRID_SIZE,
}: ModalLayout) {
  const ratio = imageHeight / imageWidth;
  const captionHeight = getProjectedCaptionHeight(caption, gridSize);
  const margin = modalMarginGU * gridSize;
  const freeHeight = windowHeight - margin - footerSize - captionHeight;

  let width = Math.round(Math.max(modalMinWidth, Math.min(freeHeight / ratio, imageWidth, windowWidth - margin)));
  let height = Math.round(Math.max(modalMinHeight, Math.min(width * ratio, freeHeight)));

  if (idealHeight && Math.abs(height + captionHeight - idealHeight) < IDEAL_HEIGHT_DIFFERENCE_THRESHOLD) {
    height = idealHeight - captionHeight;
    width = Math.round(height / ratio);
  }
  return { modalWidth: width, modalHeight: height, idealModalHeight: height ? height + captionHeight : null };
}
