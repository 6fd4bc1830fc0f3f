import { act, render, screen } from '@testing-library/react';
import { userEvent } from '@testing-library/user-event';
import { Provider } from 'react-redux';
import { expect, it, vi } from 'vitest';
import { createAppStore } from '#client/store/createAppStore.ts';
import { getMiddleware } from '#client/store/getMiddleware.ts';
import type { InvitationResponse } from '#common/api/authApi.ts';
import { fetchInvitation, register } from '../../authActions.ts';
import { useInvitation } from '../invitation/useInvitation.ts';
import { RegisterForm } from './RegisterForm.tsx';

vi.mock('../../authActions.ts');

const InvitationForm = () => (
  <RegisterForm query={{ inviteCode: 'code', utm_source: 'poster' }} invitation={useInvitation('code')} />
);

it("takes the invitation's late address without losing what was typed, and sends where the visitor came from", async () => {
  const invitation = Promise.withResolvers<InvitationResponse>();
  vi.mocked(fetchInvitation).mockReturnValue(invitation.promise);
  vi.mocked(register).mockReturnValue(async () => {});
  render(
    <Provider store={createAppStore(getMiddleware())}>
      <InvitationForm />
    </Provider>,
  );

  await userEvent.type(screen.getByPlaceholderText('First name'), 'Mira{Tab}L');
  await userEvent.type(screen.getByLabelText('Choose a password'), 'pear5');
  await act(async () => invitation.resolve({ email: 'mira@example.com', hasAccount: false, isForOthers: true }));
  await userEvent.keyboard('{Enter}');
  expect(register).not.toHaveBeenCalled();

  await userEvent.keyboard('6{Enter}');
  expect(register).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({
      givenName: 'Mira',
      familyName: 'L',
      email: 'mira@example.com',
      password: 'pear56',
      inviteCode: 'code',
      utm: { utm_source: 'poster' },
    }),
  );
});
