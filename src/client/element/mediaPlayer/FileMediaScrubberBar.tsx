import type { CSSProperties } from 'react';

type ScrubberProps = {
  label: string;
  /** From 0 to 1. */
  value: number;
  onChange: (value: number) => void;
};

/** The browser's own slider, which knows pointer, touch and keys at every zoom. */
export const FileMediaScrubberBar = ({ label, value, onChange }: ScrubberProps) => (
  <input
    className="FileMediaScrubberBar"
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
