import DOMPurify from 'dompurify';
import { getX, getY } from '#common/maths/geometry/dimensionUtil.ts';
import { prop } from '#common/utils/immutableHelper.ts';
import { decodeBase64 } from './dataUriUtils.ts';
import { createMarkup } from './react/createMarkup.ts';

export const cleanSvgForInnerHtml = (svg: string) => createMarkup(DOMPurify.sanitize(svg));

export const cleanEncodedSvgForInnerHtml = (base64: string) =>
  cleanSvgForInnerHtml(new TextDecoder().decode(decodeBase64(base64) ?? undefined));

export function getViewBox(rect: object | null | undefined): string | null {
  const width = prop<number>('width', rect);
  const height = prop<number>('height', rect);
  return width && height ? `${getX(rect)} ${getY(rect)} ${width} ${height}` : null;
}
