import { memo, useId } from 'react';

const OUTLINE =
  'M4 1h5.843a4 4 0 0 1 2.829 1.172l1.07 1.07A6 6 0 0 0 17.986 5H30a3 3 0 0 1 3 3v19a3 3 0 0 1-3 3H4a3 3 0 0 1-3-3V4a3 3 0 0 1 3-3z';
const TAB = 'M4 1h5.843a4 4 0 0 1 2.829 1.172l1.07 1.07A6 6 0 0 0 17.986 5H4a3 3 0 0 0-3 3V4a3 3 0 0 1 3-3z';

type FolderIconProps = {
  gridSize: number;
  /** In grid units, like `height`. */
  width?: number;
  height?: number;
};

export const FolderIcon = memo(function FolderIcon({ gridSize, width = 8, height = 7.2 }: FolderIconProps) {
  const gradientId = `folder-gradient-${useId()}`;
  return (
    <svg
      className="FolderIcon"
      width={Math.round(width * gridSize) + 2}
      height={Math.round(height * gridSize) + 2}
      viewBox="0 0 34 31"
      aria-hidden="true"
    >
      <linearGradient id={gradientId} x2="0" y2="78%">
        <stop offset={0} stopOpacity={0.08} />
        <stop offset={1} stopOpacity={0.32} />
      </linearGradient>
      <path d={OUTLINE} fill="var(--ws-board-icon-background-color)" />
      <path d={TAB} fill={`url(#${gradientId})`} />
      <path
        className="selection-stroke"
        d={OUTLINE}
        fill="none"
        stroke="var(--ws-document-icon-selection-border-color)"
        strokeWidth={2}
        vectorEffect="non-scaling-stroke"
      />
    </svg>
  );
});
