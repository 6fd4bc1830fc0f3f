import type { ReactNode } from 'react';
import type { ExplainedElementType } from '../onboardingListeners.ts';

const LINE_HEIGHT = 11;

type Box = [x: number, y: number, width: number, height: number];

const box = (className: string, [x, y, width, height]: Box) => <rect {...{ className, x, y, width, height }} rx={4} />;

/** Lines of these lengths, one below the other. */
const text = (x: number, y: number, ...lengths: number[]) => (
  <path className="text" d={lengths.map((length, index) => `M${x} ${y + index * LINE_HEIGHT}h${length}`).join('')} />
);

const card = (x: number, y: number, width: number, ...lengths: number[]) => (
  <>
    {box('paper', [x, y, width, 15 + lengths.length * LINE_HEIGHT])}
    {text(x + 12, y + 13, ...lengths)}
  </>
);

const tile = (x: number, y: number, size: number, fill: string) => (
  <rect {...{ x, y, fill }} width={size} height={size} rx={size / 4} />
);

/** The pictures are drawn in the colours of the theme, on a ground of 224 by 124. */
export const EXPLANATION_PICTURES: Record<ExplainedElementType, ReactNode> = {
  CARD: (
    <>
      {card(30, 20, 104, 78, 66, 40)}
      {card(104, 68, 92, 66, 34)}
      {box('selected', [104, 68, 92, 37])}
    </>
  ),
  DOCUMENT: (
    <>
      {box('paper', [70, 14, 84, 96])}
      <path className="ink" d="M82 29h36" />
      {text(83, 43, 58, 52, 58, 30, 56, 42)}
    </>
  ),
  LINE: (
    <>
      {card(22, 22, 72, 48, 28)}
      {card(130, 66, 72, 44, 32)}
      <path className="ink" d="M58 65q4 21 66 20m-7-5 7 5-7 5" />
    </>
  ),
  LINK: (
    <>
      {box('paper', [60, 14, 104, 96])}
      {box('shade', [66, 20, 92, 54])}
      <path className="ink" d="m107 52 10-10m-8-2 3-3a7 7 0 0 1 10 10l-3 3m-4 4-3 3a7 7 0 0 1-10-10l3-3" />
      {text(70, 86, 72, 40)}
    </>
  ),
  COLUMN: (
    <>
      {box('shade', [36, 12, 92, 100])}
      {card(42, 18, 80, 52)}
      {card(42, 49, 80, 38)}
      {box('shade', [42, 80, 80, 26])}
      <g transform="rotate(-5 140 88)">{card(104, 74, 80, 48)}</g>
    </>
  ),
  BOARD: (
    <>
      {tile(28, 40, 44, '#5882f8')}
      <path className="ink" d="M80 62h22m-6-5 6 5-6 5" />
      {box('paper', [110, 34, 92, 60])}
      {tile(124, 46, 26, '#f2be2c')}
      {tile(162, 46, 26, '#147a70')}
      {text(127, 82, 20)}
      {text(165, 82, 20)}
    </>
  ),
  TASK_LIST: (
    <>
      {box('paper', [48, 20, 128, 84])}
      {box('shade', [60, 32, 14, 14])}
      {box('ink', [60, 55, 14, 14])}
      {box('ink', [78, 78, 14, 14])}
      <path className="ink" d="m63.5 39 2.5 3 4.5-6" />
      <path className="text" d="M84 39h60M84 62h76M102 85h44" />
    </>
  ),
  TABLE: (
    <>
      {box('paper', [40, 22, 144, 80])}
      <path className="paper" d="M40 42h144M40 62h144M40 82h144M124 22v80" />
      <path className="text" d="M51 32h44M51 52h56M51 72h34M156 32h17M150 52h23M158 72h15" />
      <path className="ink" d="M134 90h8m-8 4h8" />
      {box('selected', [124, 82, 60, 20])}
    </>
  ),
};
