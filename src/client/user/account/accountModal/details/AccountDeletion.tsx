import { navigateToUrl } from '#client/routing/navigationActions.ts';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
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
        Your boards, files and settings are erased, and you are logged out everywhere. <b>This can't be undone.</b>
      </p>
      <p className="secondary-text">
        Boards that other people can edit stay with them. What you have written on their boards stays too, without your
        name. Export whatever you want to keep first.
      </p>
    </PasswordForm>
  );
}
