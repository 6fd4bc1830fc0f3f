import { navigateToUrl } from '../../../../routing/navigationActions.ts';
import { ROUTE_PATHS } from '../../../../routing/routePaths.ts';
import { useAppDispatch } from '../../../../store/storeHooks.ts';
import { deleteAccount } from '../../accountActions.ts';
import { PasswordForm } from './PasswordForm.tsx';

export function AccountDeletion() {
  const dispatch = useAppDispatch();

  return (
    <PasswordForm
      title="Delete your account"
      submitLabel="Delete my account"
      look="danger"
      purpose="deleting it"
      onSubmit={(password) => dispatch(deleteAccount(password))}
      onCancel={() => dispatch(navigateToUrl(ROUTE_PATHS.ACCOUNT_SETTINGS))}
    >
      <p>
        You will be logged out everywhere and lose access to all your boards. <b>This can't be undone.</b>
      </p>
      <p className="secondary-text">
        Your boards and comments are not erased: what you have shared or published stays visible to others, without your
        name. Delete anything you don't want to leave behind first.
      </p>
    </PasswordForm>
  );
}
