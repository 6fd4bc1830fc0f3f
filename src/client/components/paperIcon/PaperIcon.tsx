import { memo, useId } from 'react';

type PaperIconProps = {
  gridSize: number;
  /** In grid units, like `height`. The folded corner is as large as the paper is higher than wide. */
  width: number;
  height: number;
};

export const PaperIcon = memo(function PaperIcon({ gridSize, width, height }: PaperIconProps) {
  const filterId = `paper-filter-${useId()}`;

  // The sheet starts at 1, 1: half of the selection outline lies outside it.
  const right = Math.round(width * gridSize) + 1;
  const bottom = Math.round(height * gridSize) + 1;
  const fold = bottom - right;
  const crease = `${right - fold},1 ${right},${1 + fold}`;
  const sheet = `1,1 ${crease} ${right},${bottom} 1,${bottom}`;

  return (
    <svg
      className="PaperIcon"
      width={right + 1}
      height={bottom + 1}
      viewBox={`0 0 ${right + 1} ${bottom + 1}`}
      aria-hidden="true"
    >
      <filter id={filterId} x="-100%" y="-87.5%" width="300%" height="300%" colorInterpolationFilters="sRGB">
        <feDropShadow dx={0} dy={1} stdDeviation={1.5} floodOpacity={0.15} />
        <feDropShadow dx={0} dy={2} stdDeviation={5} floodOpacity={0.05} />
      </filter>
      <polygon
        points={sheet}
        fill="var(--preview-color, var(--ws-document-icon-background-color))"
        stroke="var(--ws-element-border-soft)"
        strokeWidth={2}
        paintOrder="stroke"
      />
      <polygon
        points={`${crease} ${right - fold},${1 + fold}`}
        fill="var(--preview-color, var(--ws-document-icon-fold-color))"
        filter={`url(#${filterId})`}
      />
      <polygon
        className="selection-stroke"
        points={sheet}
        fill="none"
        stroke="var(--ws-document-icon-selection-border-color)"
        strokeWidth={2}
      />
    </svg>
  );
});
