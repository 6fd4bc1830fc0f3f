import { classNames } from '../../utils/classNames.ts';
import { FlexCenter, type LayoutProps } from '../layout/layouts.tsx';
import { Spinner } from './Spinner.tsx';
import './ProcessingPage.scss';

export const ProcessingPage = ({ className, children }: LayoutProps) => (
  <div className={classNames('ProcessingPage', className)} role="status">
    <FlexCenter>
      <Spinner />
      {children}
    </FlexCenter>
  </div>
);
