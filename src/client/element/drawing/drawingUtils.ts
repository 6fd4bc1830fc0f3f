import { getIsLightElementColor } from '#common/colors/colorComparisonUtil.ts';
import { SKETCH_BACKGROUND_COLORS } from '#common/colors/colorConstants.ts';
import { getColorDefaultHexValue } from '#common/colors/elementColorFormatUtil.ts';
import { getDrawing } from '#common/drawings/drawingModel.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getBackground, getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { MimeType } from '#common/media/mimeTypeConstants.ts';
import { twoDigits } from '#common/utils/stringUtil.ts';
import { saveBlob } from '../attachments/downloadFile.ts';
import { cleanDrawingSvg } from './drawingMarkup.ts';

const SVG_REGEX = /^<svg ([^>]*)>/;
const LINE_WITHOUT_COLOR = /(?<=class="stroke-only") (?!stroke=)/g;

/** A file has no style sheet of ours, so the paper and the default ink are written into it. */
export function getSvgFileText(element: MaybeElement) {
  const drawing = getDrawing(element);
  if (!drawing) return undefined;

  const svg = cleanDrawingSvg(drawing.svg).replace(LINE_WITHOUT_COLOR, ' stroke="currentColor" ');
  const paper = getColorDefaultHexValue(getBackground(element)?.color);
  if (!paper) return svg;

  const ink = getIsLightElementColor(paper) ? '' : ` color="${SKETCH_BACKGROUND_COLORS.WHITE.hex}" fill="currentColor"`;
  const [width, height] = [Number(drawing.width) + 2, Number(drawing.height) + 2];
  return svg.replace(
    SVG_REGEX,
    `<svg $1${ink}><rect x="-1" y="-1" width="${width}" height="${height}" fill="${paper}"/>`,
  );
}

const joinTwoDigits = (...values: number[]) => values.map((value) => twoDigits(value % 100)).join('');

export function downloadAsSvg(element: MaybeElement) {
  const text = getSvgFileText(element);
  if (!text) return;

  const now = new Date();
  const day = joinTwoDigits(now.getFullYear(), now.getMonth() + 1, now.getDate());
  const filename = `sketch_${getElementId(element)}_${day}_${joinTwoDigits(now.getHours(), now.getMinutes())}.svg`;
  saveBlob(new Blob([text], { type: MimeType.SVG }), filename);
}
