import type { ReactNode } from 'react';
import { Button } from '../../../../components/buttons/Button.tsx';
import './SettingImageButton.scss';

type SettingImageButtonProps = {
  label: string;
  selected: boolean;
  disabled?: boolean;
  onClick: () => void;
  /** The picture. */
  children: ReactNode;
};

export const SettingImageButton = ({ label, selected, children, ...props }: SettingImageButtonProps) => (
  <Button {...props} className="SettingImageButton" aria-pressed={selected}>
    <span className="icon-container" aria-hidden>
      {children}
    </span>
    {label}
  </Button>
);

/** Sets its buttons side by side, equally wide. */
export const SettingChoices = ({ children }: { children: ReactNode }) => (
  <div className="SettingChoices">{children}</div>
);
