import { noop } from 'es-toolkit';
import { createContext, type ReactNode, use, useState } from 'react';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserEmail } from '#client/user/currentUserSelector.ts';
import { verifyPassword } from '../../accountService.ts';
import { PasswordForm } from './PasswordForm.tsx';

const PasswordValidationContext = createContext<[string | undefined, (password: string) => void]>([undefined, noop]);

/** Keeps a confirmed password while the modal is open. Never in the store, which is saved and handed to the shell. */
export const PasswordValidationProvider = ({ children }: { children: ReactNode }) => (
  <PasswordValidationContext value={useState<string>()}>{children}</PasswordValidationContext>
);

type PasswordValidatorProps = { purpose: string; onCancel: () => void; children: (password: string) => ReactNode };

/** Asks for the password in place of its children, unless it has been confirmed already. */
export function PasswordValidator({ children, ...props }: PasswordValidatorProps) {
  const email = useAppSelector(getCurrentUserEmail) ?? '';
  const [confirmedPassword, setConfirmedPassword] = use(PasswordValidationContext);
  if (confirmedPassword) return children(confirmedPassword);

  async function confirm(password: string) {
    await verifyPassword({ email, password });
    setConfirmedPassword(password);
  }

  return <PasswordForm {...props} title="Enter your password" submitLabel="Continue" onSubmit={confirm} />;
}
