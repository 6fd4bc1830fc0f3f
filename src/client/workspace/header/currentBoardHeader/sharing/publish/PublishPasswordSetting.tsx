import { type SyntheticEvent, useState } from 'react';
import { LinkButton } from '#client/components/buttons/LinkButton.tsx';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { SimplePasswordInput } from '#client/components/form/fields/SimplePasswordInput.tsx';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { passwordValidator } from '#common/validation/validators/textValidators.ts';
import { describeSharingFailure } from '../sharingService.ts';
import { PublishSwitch } from './PublishSwitch.tsx';
import { removePublishedBoardPassword, updatePublishedBoardPassword } from './publishBoardActions.ts';

function PasswordForm({ onSave }: { onSave: (password: string) => Promise<void> }) {
  const [password, setPassword] = useState('');
  const [isSaving, setIsSaving] = useState(false);
  const [failure, setFailure] = useState<string>();

  async function handleSubmit(event: SyntheticEvent) {
    event.preventDefault();
    const problem = passwordValidator(password)?.message;
    setFailure(problem);
    if (problem || isSaving) return;

    setIsSaving(true);
    await onSave(password).catch((error) => setFailure(describeSharingFailure(error)));
    setIsSaving(false);
  }

  return (
    <form className="password-form" onSubmit={handleSubmit}>
      <SimplePasswordInput
        autoFocus
        autoComplete="new-password"
        value={password}
        hasError={Boolean(failure)}
        onChange={setPassword}
      />
      <StyledButton type="submit" busy={isSaving} disabled={!password}>
        Set password
      </StyledButton>
      {failure && (
        <div className="failure" role="alert">
          {failure}
        </div>
      )}
    </form>
  );
}

type PublishPasswordSettingProps = { boardId: string; permissionId: string; isProtected: boolean };

export function PublishPasswordSetting({ isProtected, ...link }: PublishPasswordSettingProps) {
  const dispatch = useAppDispatch();
  const [isChoosing, setIsChoosing] = useState(false);

  async function handleSwitch(isOn: boolean) {
    setIsChoosing(isOn);
    if (!isOn && isProtected) await dispatch(removePublishedBoardPassword(link));
  }

  async function save(password: string) {
    await dispatch(updatePublishedBoardPassword({ ...link, password }));
    setIsChoosing(false);
  }

  return (
    <PublishSwitch
      label="Require a password"
      details={isChoosing && !isProtected && 'The link stays open until you set one.'}
      active={isProtected || isChoosing}
      onChange={handleSwitch}
    >
      {isChoosing ? (
        <PasswordForm onSave={save} />
      ) : (
        <LinkButton className="change-password" onClick={() => setIsChoosing(true)}>
          Change password
        </LinkButton>
      )}
    </PublishSwitch>
  );
}
