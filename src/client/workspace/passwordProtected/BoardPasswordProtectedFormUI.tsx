import { delay } from 'es-toolkit';
import { useEffect, useRef, useState } from 'react';
import { SECOND } from '#common/utils/timeUtil.ts';
import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import { PrimaryErrorMessage } from '../../components/form/FormPrimaryMessage.tsx';
import { SimplePasswordInput } from '../../components/form/fields/SimplePasswordInput.tsx';
import { describeFailure } from '../../utils/errorUtil.ts';
import './BoardPasswordProtectedForm.scss';

const FAILURE_PAUSE = SECOND;
const WRONG_PASSWORD = 'The password is incorrect';

/** `onSubmit` answers whether the password was right. */
export function BoardPasswordProtectedFormUI({ onSubmit }: { onSubmit: (password: string) => Promise<boolean> }) {
  const inputRef = useRef<HTMLInputElement>(null);
  const [password, setPassword] = useState('');
  const [isSubmitting, setIsSubmitting] = useState(false);
  const [error, setError] = useState<string>();

  useEffect(() => {
    if (!isSubmitting) inputRef.current?.focus();
  }, [isSubmitting]);

  function handleChange(text: string) {
    setPassword(text);
    setError(undefined);
  }

  async function submit() {
    setIsSubmitting(true);
    const failure = await onSubmit(password).then(
      (isRight) => (isRight ? undefined : WRONG_PASSWORD),
      (error) => describeFailure(error, 'The password could not be checked. Try again.'),
    );
    if (failure) await delay(FAILURE_PAUSE);
    setError(failure);
    setIsSubmitting(false);
  }

  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents lint/a11y/noStaticElementInteractions: only leads back to the field
    <div className="BoardPasswordProtectedForm" onClick={() => inputRef.current?.focus()}>
      <div className="form-content">
        <h2 className="password-input-heading">Enter password to view this board</h2>
        <SimplePasswordInput
          ref={inputRef}
          value={password}
          disabled={isSubmitting}
          hasError={Boolean(error)}
          onChange={handleChange}
          onSubmit={submit}
        />
        <StyledButton
          className="primary thin"
          busy={isSubmitting}
          disabled={isSubmitting || !password}
          onClick={submit}
        >
          Unlock board
        </StyledButton>
        <PrimaryErrorMessage show={Boolean(error)} message={error} />
      </div>
    </div>
  );
}
