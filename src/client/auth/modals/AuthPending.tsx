import { LogoSpinner } from '../../components/loaders/LogoSpinner.tsx';
import { KeysHeld } from '../../utils/keyboard/heldKeys.ts';
import './AuthPending.scss';

/** Stands in for a screen whose code is on its way. */
export const AuthPending = () => (
  <div className="AuthPending">
    <LogoSpinner />
    <KeysHeld />
  </div>
);
