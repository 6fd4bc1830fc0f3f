import { type ComponentProps, type KeyboardEvent, useImperativeHandle, useRef, useState } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import { isForInputMethod } from '#client/utils/keyboard/keyBindings.ts';
import { LinkButton } from '../../buttons/LinkButton.tsx';
import { Icon } from '../../icons/Icon.tsx';
import './SimplePasswordInput.scss';

type SimplePasswordInputProps = Omit<ComponentProps<'input'>, 'onChange' | 'onSubmit'> & {
  onChange: (text: string) => void;
  onSubmit?: (event: KeyboardEvent) => void;
  hasError?: boolean;
};

export function SimplePasswordInput({ onChange, onSubmit, hasError, ref, ...props }: SimplePasswordInputProps) {
  const [isVisible, setIsVisible] = useState(false);
  const inputRef = useRef<HTMLInputElement>(null);
  useImperativeHandle(ref, () => inputRef.current as HTMLInputElement, []);

  function toggleVisibility() {
    setIsVisible(!isVisible);
    requestAnimationFrame(() => inputRef.current?.focus());
  }

  function handleKeyDown(event: KeyboardEvent) {
    if (event.key === 'Enter' && !isForInputMethod(event.nativeEvent)) onSubmit?.(event);
  }

  return (
    <div className={classNames('SimplePasswordInput', { error: hasError, disabled: props.disabled })}>
      <Icon name="lock" />
      <input
        aria-label={props.id ? undefined : 'Password'}
        {...props}
        ref={inputRef}
        className="password-input"
        type={isVisible ? 'text' : 'password'}
        // A spell checker may send what it checks to its maker.
        spellCheck={false}
        aria-invalid={hasError}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={handleKeyDown}
      />
      <LinkButton className="visibility-button secondary" disabled={props.disabled} onClickFn={toggleVisibility}>
        {isVisible ? 'Hide' : 'Show'}
      </LinkButton>
    </div>
  );
}
