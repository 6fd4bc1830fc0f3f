import { getClientConfig } from '../utils/getClientConfig.ts';
import { NewWindowLink } from './NewWindowLink.tsx';

/** Says nothing where no bot check is set up. */
export const AuthFormDisclaimerSection = () =>
  getClientConfig().recaptcha?.siteKey ? (
    <div className="disclaimer">
      This site is protected by reCAPTCHA and the Google{' '}
      <NewWindowLink href="https://policies.google.com/terms">terms of service</NewWindowLink> and{' '}
      <NewWindowLink href="https://policies.google.com/privacy">privacy policy</NewWindowLink> apply.
    </div>
  ) : null;
