/*
 * Renders a button that shows a choice as a picture and a label, and a container for a set of such
 * buttons. The caller owns the state: `selected` comes in, and a click is just reported through
 * `onClick`.
 */
import type { ReactNode } from 'react';
import { Button } from '#client/components/buttons/Button.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { classNames } from '#client/utils/classNames.ts';
import './SettingImageButton.scss';

type SettingImageButtonProps = {
  className?: string;
  label: string;
  selected: boolean;
  /** An empty tick stands where the tick of a chosen one would. */
  showUnselected?: boolean;
  disabled?: boolean;
  onClick: () => void;
  /** The picture. */
  children: ReactNode;
};

/**
 * The picture is hidden from assistive technology, so the label names the button and
 * `aria-pressed` tells whether it is chosen. `disabled` and `onClick` reach the `Button` through
 * `props`.
 */
export const SettingImageButton = ({
  className,
  label,
  selected,
  showUnselected,
  children,
  ...props
}: SettingImageButtonProps) => (
  <Button {...props} className={classNames('SettingImageButton', className, { selected })} aria-pressed={selected}>
    <span className="icon-container" aria-hidden>
      {children}
    </span>
    <span className="label">
      {label} {(selected || showUnselected) && <Icon name={selected ? 'green-tick' : 'green-tick-empty'} />}
    </span>
  </Button>
);

/** Sets its buttons side by side, equally wide. */
export const SettingChoices = ({ className, children }: { className?: string; children: ReactNode }) => (
  <div className={classNames('SettingChoices', className)}>{children}</div>
);
