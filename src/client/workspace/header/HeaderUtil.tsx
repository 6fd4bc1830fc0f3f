import type { ReactNode } from 'react';
import { Button } from '../../components/buttons/Button.tsx';
import { PopupTrigger } from '../../components/popupPanel/PopupTrigger.tsx';
import { PopupSection, type PopupStayOpenPredicate } from '../../components/popupPanel/popupConstants.ts';
import { TooltipSource } from '../../components/tooltips/TooltipSource.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { preventDefault } from '../../utils/dom/domUtil.ts';
import { getIsUtilPopupOpened } from './utilPopupSelector.ts';
import './HeaderUtil.scss';

const TOOLTIP_DELAY = 700;
const TOOLTIP_DISTANCE = 8;

type LabelledProps = { label: string; shortcut?: readonly string[]; children: ReactNode };

export const HeaderUtil = ({ className, ...props }: { id?: string; className: string; children: ReactNode }) => (
  <div {...props} className={classNames('HeaderUtil', className)} />
);

function HeaderUtilTooltip({ label, shortcut, children }: LabelledProps) {
  const isPopupOpen = useAppSelector(getIsUtilPopupOpened);
  return (
    <TooltipSource
      enabled={!isPopupOpen}
      tooltipText={label}
      shortcut={shortcut}
      distance={TOOLTIP_DISTANCE}
      delay={TOOLTIP_DELAY}
      triggerOnMouseEnter
    >
      {children}
    </TooltipSource>
  );
}

/** Acts at once, and leaves the keyboard's focus on the board. */
export const HeaderUtilButton = ({
  label,
  shortcut,
  disabled,
  onClick,
  children,
}: LabelledProps & { disabled?: boolean; onClick: () => void }) => (
  <HeaderUtilTooltip label={label} shortcut={shortcut}>
    <Button
      className={classNames('header-util-button', { disabled })}
      aria-label={label}
      aria-disabled={disabled}
      onMouseDown={preventDefault}
      onClick={disabled ? undefined : onClick}
    >
      <span className="header-util-button-content">{children}</span>
    </Button>
  </HeaderUtilTooltip>
);

export const HeaderUtilPopupButton = ({
  label,
  shortcut,
  className,
  popupId,
  stayActivePredicate,
  children,
}: LabelledProps & { className?: string; popupId: string; stayActivePredicate?: PopupStayOpenPredicate }) => (
  <HeaderUtilTooltip label={label} shortcut={shortcut}>
    <PopupTrigger
      className={classNames(className, 'header-util-button')}
      aria-label={label}
      popupId={popupId}
      stayActivePredicate={stayActivePredicate}
      closeSection={PopupSection.HEADER}
    >
      {() => <span className="header-util-button-content">{children}</span>}
    </PopupTrigger>
  </HeaderUtilTooltip>
);
