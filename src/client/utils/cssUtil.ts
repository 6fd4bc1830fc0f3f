import type { CSSProperties } from 'react';
import { getX, getY } from '#common/maths/geometry/dimensionUtil.ts';

/** A plain or a persistent point. */
type MaybePoint = object | null | undefined;
type MaybeMatrix = readonly number[] | null | undefined;

// Characters that end or break an unquoted url(), and would let an address add styles of its own.
const URL_BREAKERS = /[\s\p{Cc}"'()\\]/gu;

function percentEncode(character: string) {
  const encoded = encodeURIComponent(character);
  return encoded === character ? `%${character.charCodeAt(0).toString(16)}` : encoded;
}

export const toCssUrl = (address: string) => `url(${address.replace(URL_BREAKERS, percentEncode)})`;

export const toCssPx = (pixels: number) => `${pixels}px`;
export const parseCssPx = (text: string) => Number(text.replace('px', ''));

const toTransformStyle = (transform: string): CSSProperties => ({ transform, WebkitTransform: transform });

export const getRotationStyle = (angle: number, unit = 'rad') => toTransformStyle(`rotate(${angle}${unit})`);

export function getTranslationStyles(point: MaybePoint, appended = ''): CSSProperties | undefined {
  if (point) return toTransformStyle(`translate3d(${getX(point)}px, ${getY(point)}px, 0) ${appended}`);
  return appended ? toTransformStyle(appended) : undefined;
}

export const convertToCssTransformation = (point: MaybePoint, scale = 1) =>
  point ? getTranslationStyles(point, `scale(${scale})`) : undefined;

export const convertMatrixToCssTransformString = (matrix: MaybeMatrix) =>
  matrix ? `matrix3d(${matrix.join(',')})` : null;

export const convertMatrixToCssTransform = (matrix: MaybeMatrix) =>
  toTransformStyle(convertMatrixToCssTransformString(matrix) ?? '');

export const getTransformOrigin = (point: MaybePoint): CSSProperties | null =>
  point ? { transformOrigin: `${getX(point)}px ${getY(point)}px` } : null;
