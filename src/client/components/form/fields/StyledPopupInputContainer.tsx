import type { ReactNode, RefObject } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import './StyledPopupInputContainer.scss';

type StyledPopupInputContainerProps = {
  /** Gets the focus on a click anywhere in the container. */
  inputRef?: RefObject<HTMLInputElement | null>;
  disabled?: boolean;
  readOnly?: boolean;
  className?: string;
  children: ReactNode;
};

export function StyledPopupInputContainer(props: StyledPopupInputContainerProps) {
  const { inputRef, disabled, readOnly, className, children } = props;
  return (
    // biome-ignore lint/a11y: the click only widens the input's own area, which the keyboard reaches directly
    <div
      className={classNames('StyledPopupInputContainer', className, { disabled, 'read-only': readOnly })}
      onClick={() => inputRef?.current?.focus()}
    >
      {children}
    </div>
  );
}
