import type { ReactNode } from 'react';
import { deselectAllElements } from '../../element/selection/selectionActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import './MobileHeader.scss';

export function MobileHeader({ className, children }: { className?: string; children?: ReactNode }) {
  const dispatch = useAppDispatch();

  return (
    // biome-ignore lint/a11y: Escape does the same for the keyboard
    <header
      className={classNames('MobileHeader', className, { 'empty-header': !children })}
      onClick={() => dispatch(deselectAllElements())}
    >
      <div className="mobile-header-safe-area-padding" />
      {children && <div className="mobile-header-content">{children}</div>}
    </header>
  );
}
