import type { BenchBoard } from './board.ts';
import { measureDrag, measureScroll, measureTyping, measureZoom } from './gestures.ts';
import { measureMemory, measureOpening, measureScripts } from './loading.ts';

export type Row = {
  name: string;
  label: string;
  unit: 's' | 'ms' | 'MB' | 'kB';
  /** The line to be below, by number of notes, on a machine of 8 cores without a graphics card. */
  lines: Record<number, number>;
  /** Answers nothing where the program or the machine lacks what is to be measured. */
  measure: (board: BenchBoard) => Promise<number | undefined>;
};

/** Measured in this order: first what only looks at the opened board, last what changes it. */
export const ROWS: readonly Row[] = [
  {
    name: 'open',
    label: 'from address to all notes in view drawn and answering',
    unit: 's',
    lines: { 1000: 1, 5000: 1.35 },
    measure: measureOpening,
  },
  {
    name: 'memory',
    label: "memory of the page's process, private",
    unit: 'MB',
    lines: { 1000: 118, 5000: 140 },
    measure: (board) => measureMemory(board, 'RssAnon'),
  },
  {
    name: 'resident',
    label: 'the same, with what it shares',
    unit: 'MB',
    lines: {},
    measure: (board) => measureMemory(board, 'VmRSS'),
  },
  {
    name: 'scripts',
    label: 'JavaScript loaded by an open board, gzip',
    unit: 'kB',
    lines: { 1000: 418, 5000: 418 },
    measure: measureScripts,
  },
  {
    name: 'scroll',
    label: 'script and layout work for one frame, scrolling',
    unit: 'ms',
    lines: { 1000: 5.5, 5000: 8.3 },
    measure: measureScroll,
  },
  {
    name: 'drag',
    label: 'the same, dragging one note',
    unit: 'ms',
    lines: { 1000: 7, 5000: 12 },
    measure: (board) => measureDrag(board, 1),
  },
  {
    name: 'drag50',
    label: 'the same, dragging fifty',
    unit: 'ms',
    lines: { 1000: 11, 5000: 19 },
    measure: (board) => measureDrag(board, 50),
  },
  { name: 'zoom', label: 'the same, zooming', unit: 'ms', lines: { 1000: 13, 5000: 21 }, measure: measureZoom },
  {
    name: 'type',
    label: 'key to screen, typing into a note',
    unit: 'ms',
    lines: { 1000: 18, 5000: 26 },
    measure: measureTyping,
  },
  {
    name: 'allScripts',
    label: 'JavaScript loaded after all of this, the editor included',
    unit: 'kB',
    lines: { 1000: 418, 5000: 418 },
    measure: measureScripts,
  },
];
