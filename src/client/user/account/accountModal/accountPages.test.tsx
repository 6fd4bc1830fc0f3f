import { fireEvent, screen, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { stateAfter } from '#client/testing/stateAfter.ts';
import type { UserRecord } from '#common/users/userModel.ts';
import { getFullName, getUserSetting } from '#common/users/utils/userPropertyUtils.ts';
import { setCurrentUser } from '../../currentUserActions.ts';
import { getCurrentUser } from '../../currentUserSelector.ts';
import { verifyPassword } from '../accountService.ts';
import { areDnd3dEffectsEnabledSelector } from '../interfaceSettings/interfaceSettingsSelector.ts';
import { AccountDetailsSettings } from './details/AccountDetailsSettings.tsx';
import { PasswordValidationProvider } from './details/PasswordValidation.tsx';
import { AccountPreferencesSettings } from './preferences/AccountPreferencesSettings.tsx';
import { AccountPrivacySettings } from './preferences/AccountPrivacySettings.tsx';

vi.mock('../accountService.ts', () => ({ verifyPassword: vi.fn(async () => undefined) }));
afterEach(() => localStorage.clear());

const name = { givenName: 'Ada', familyName: 'Tester', displayName: 'Ada Tester' };

function show(page: ReactNode, fields: Partial<UserRecord> = {}) {
  const user = { _id: 'ada', email: 'ada@example.com', name, hasPassword: true, ...fields };
  const view = <PasswordValidationProvider>{page}</PasswordValidationProvider>;
  const { store } = renderWithStores(view, setCurrentUser(user));
  return () => getCurrentUser(store.getState());
}

const press = (label: string) => fireEvent.click(screen.getByRole('button', { name: label }));
const type = (label: RegExp, value: string) => fireEvent.change(screen.getByLabelText(label), { target: { value } });

it('asks for the password until it has been confirmed, and then no more', async () => {
  show(<AccountDetailsSettings />);
  press('Change email');
  press('Cancel');
  press('Change email');

  vi.mocked(verifyPassword).mockRejectedValueOnce(new Error('Network Error'));
  type(/your password/, 'correct horse');
  press('Continue');
  await screen.findByRole('alert');

  press('Continue');
  await screen.findByLabelText('New email address');
  press('Cancel');
  press('Change email');
  expect(screen.queryByLabelText('New email address')).not.toBeNull();
});

it('sends an account without a password to create one', () => {
  show(<AccountDetailsSettings />, { hasPassword: false });
  press('Change email');
  expect(screen.getByRole('link', { name: 'Reset password' }).getAttribute('href')).toBe('/forgotten-password');
});

it('takes no blank name', async () => {
  const getUser = show(<AccountDetailsSettings />);
  press('Change name');
  type(/First name/, '  ');
  press('Save');
  await waitFor(() => expect(screen.getByLabelText('First name').getAttribute('aria-invalid')).toBe('true'));
  expect(getFullName(getUser())).toBe('Ada Tester');
});

it('views anonymously once the viewing history is switched off', () => {
  const getUser = show(<AccountPrivacySettings />);
  fireEvent.click(screen.getByRole('switch', { checked: true }));
  expect(getUserSetting(getUser(), 'enableAnonymousViewing')).toBe(true);
});

it('keeps the drag effects off for the next start on this device', () => {
  show(<AccountPreferencesSettings />);
  fireEvent.click(screen.getByRole('switch', { name: /3D drag/, checked: true }));
  expect(areDnd3dEffectsEnabledSelector(stateAfter())).toBe(false);
});
