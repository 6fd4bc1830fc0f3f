import { cloneElement, type ReactElement, type ReactNode, type Ref } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import './popupLayouts.scss';

type LayoutProps = { className?: string; children?: ReactNode };

export const PopupModeContent = ({
  scrollable,
  className,
  children,
  ref,
}: LayoutProps & { scrollable?: boolean; ref?: Ref<HTMLDivElement> }) => (
  <div ref={ref} className={classNames('PopupModeContent', className, { scrollable })}>
    <div>{children}</div>
  </div>
);

export const PopupActionsSection = ({ className, children }: LayoutProps) => (
  <div className={classNames('PopupActionsSection', className)}>{children}</div>
);

export const PopupPanelAsideSection = ({
  asideChildren,
  wrapper = <div />,
  className,
  children,
}: LayoutProps & { asideChildren?: ReactNode; wrapper?: ReactElement }) => (
  <section className={classNames('PopupPanelAsideSection', className, { 'has-aside': !!asideChildren })}>
    {cloneElement(
      wrapper,
      undefined,
      <div className="panel">
        {asideChildren && <aside>{asideChildren}</aside>}
        <div className="content">{children}</div>
      </div>,
    )}
  </section>
);

export const PopupList = ({
  title,
  actions,
  className,
  children,
}: LayoutProps & { title?: ReactNode; actions?: ReactNode }) => (
  <div className={classNames('PopupList', className)}>
    {(title || actions) && (
      <header className="list-header">
        <div className="list-title">{title}</div>
        <div className="actions">{actions}</div>
      </header>
    )}
    <ul className="popup-list" data-scrollable="true">
      {children}
    </ul>
  </div>
);

export const FloatingButtonContainer = ({ children }: { children?: ReactNode }) => (
  <div className="FloatingButtonContainer">
    <div className="floating-area">{children}</div>
  </div>
);

export const SuggestionPopupContent = ({ children }: { children?: ReactNode }) => (
  <div className="SuggestionPopupContent">{children}</div>
);
