import { type Ref, type SyntheticEvent, useImperativeHandle, useRef } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import { copyInputText } from '#client/utils/dom/copyInputText.ts';
import { Spinner } from '../../loaders/Spinner.tsx';
import { StyledPopupInputContainer } from './StyledPopupInputContainer.tsx';
import { SuccessTransitionButton } from './SuccessTransitionButton.tsx';
import './StaticURLField.scss';

type StaticURLFieldProps = {
  url: string;
  buttonText?: string;
  buttonSuccessText?: string;
  showSpinner?: boolean;
  className?: string;
  ref?: Ref<HTMLInputElement | null>;
};

const selectText = (event: SyntheticEvent<HTMLInputElement>) => event.currentTarget.select();

export function StaticURLField(props: StaticURLFieldProps) {
  const { url, buttonText = 'Copy link', buttonSuccessText = 'Copied', showSpinner, className, ref } = props;
  const inputRef = useRef<HTMLInputElement>(null);
  useImperativeHandle<HTMLInputElement | null, HTMLInputElement | null>(ref, () => inputRef.current, []);

  async function copy({ currentTarget: button }: SyntheticEvent) {
    const input = inputRef.current;
    if (!input || !(await copyInputText(input))) return false;
    input.setSelectionRange(0, 0);
    if (button instanceof HTMLElement) button.focus();
    return true;
  }

  return (
    <StyledPopupInputContainer className="StaticURLField" readOnly>
      <input
        ref={inputRef}
        className={classNames('static-url-input', className)}
        aria-label="Link"
        readOnly
        value={url}
        onFocus={selectText}
        onClick={selectText}
      />
      <SuccessTransitionButton className="solid" successText={buttonSuccessText} onClick={copy}>
        {showSpinner ? <Spinner strokeWeightMultiplier={1.1} /> : buttonText}
      </SuccessTransitionButton>
    </StyledPopupInputContainer>
  );
}
