import type { CSSProperties } from 'react';
import { classNames } from '../../utils/classNames.ts';

type ScrubberProps = {
  label: string;
  /** The value, from 0 to 1. */
  value: number;
  onChange: (value: number) => void;
  isVertical?: boolean;
};

/** The bar is the browser's own slider, which knows pointer, touch and keys at every zoom. */
export const FileMediaScrubberBar = ({ label, value, onChange, isVertical }: ScrubberProps) => (
  <input
    className={classNames('FileMediaScrubberBar', { vertical: isVertical })}
    type="range"
    aria-label={label}
    min={0}
    max={1}
    step="any"
    value={value}
    style={{ '--filled': `${value * 100}%` } as CSSProperties}
    onChange={({ currentTarget }) => onChange(currentTarget.valueAsNumber)}
  />
);
