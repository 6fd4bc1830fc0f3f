import { classNames } from '#client/utils/classNames.ts';
import { getSnapPointSheetHeight } from './utils/sheetHeightUtils.ts';
import './SnapPointsDebugger.scss';

type SnapPointsDebuggerProps = { snapPoints: readonly number[]; initialSnapPoint: number };

/** Marks the heights at which a sheet can come to rest. */
export const SnapPointsDebugger = ({ snapPoints, initialSnapPoint }: SnapPointsDebuggerProps) => (
  <div className="SnapPointsDebugger" aria-hidden>
    {snapPoints.map((snapPoint) => (
      <div key={snapPoint} className="snap-point" style={{ bottom: getSnapPointSheetHeight(snapPoint) }}>
        <span className={classNames('marker', { 'initial-snap-point': snapPoint === initialSnapPoint })}>
          {snapPoint.toFixed(2)}
        </span>
      </div>
    ))}
  </div>
);
