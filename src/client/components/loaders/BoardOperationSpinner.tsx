/*
 * Shows a spinner together with the caller's children, in a box whose status role lets screen
 * readers announce its changes.
 */
import { classNames } from '../../utils/classNames.ts';
import type { LayoutProps } from '../layout/layouts.tsx';
import { Spinner } from './Spinner.tsx';
import './BoardOperationSpinner.scss';

export const BoardOperationSpinner = ({ className, children }: LayoutProps) => (
  <div className={classNames('BoardOperationSpinner', className)} role="status">
    <div className="loader-body">
      <Spinner strokeWeightMultiplier={2} />
      {children}
    </div>
  </div>
);
