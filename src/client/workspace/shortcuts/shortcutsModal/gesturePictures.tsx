import type { ReactNode } from 'react';

const card = (x: number, y: number, className = 'card') => (
  <rect {...{ className, x, y }} width={22} height={14} rx={2.5} />
);

const pointer = (x: number, y: number) => (
  <path className="pointer" d={`M${x} ${y}v11.5l3-2.7 2 4.4 2.1-.9-2-4.3 4-.4z`} />
);

const arrow = (x: number, y: number, length: number) => (
  <path className="movement" d={`M${x} ${y}h${length}m-3.5-3.5 3.5 3.5-3.5 3.5`} />
);

const finger = (x: number, y: number) => (
  <>
    <circle className="touch" cx={x} cy={y} r={7} />
    <circle className="finger" cx={x} cy={y} r={3.5} />
  </>
);

/** The pictures are drawn on a ground of 72 by 40. */
export const GESTURE_PICTURES = {
  doubleClick: (
    <>
      {card(25, 13, 'card new')}
      <path className="movement" d="M29 12.5l-3-3M36 10V6M43 12.5l3-3" />
      {pointer(36, 17)}
    </>
  ),
  dragCopy: (
    <>
      {card(8, 8)}
      {card(38, 17, 'card new')}
      {pointer(51, 23)}
    </>
  ),
  clickSeveral: (
    <>
      {card(11, 13, 'card selected')}
      {card(39, 13, 'card selected')}
      {pointer(51, 20)}
    </>
  ),
  dragStraight: (
    <>
      {card(6, 13, 'card left-behind')}
      {arrow(30, 20, 11)}
      {card(44, 13)}
      {pointer(56, 20)}
    </>
  ),
  dragCanvas: (
    <path
      className="movement"
      d="M24 20h24M36 8v24M27.5 16.5 24 20l3.5 3.5m17-7L48 20l-3.5 3.5m-12-12L36 8l3.5 3.5m-7 17L36 32l3.5-3.5"
    />
  ),
  tapWithTwo: (
    <>
      {finger(18, 24)}
      {finger(33, 16)}
      <rect className="card" x={45} y={8} width={20} height={24} rx={2.5} />
      <path className="movement" d="M49 14h12M49 20h12M49 26h8" />
    </>
  ),
} satisfies Record<string, ReactNode>;
