import { getPrivacyPolicyUrl, getTermsOfServiceUrl } from '#client/utils/linkConstants.ts';
import { NewWindowLink } from '../../NewWindowLink.tsx';

export const TermsAgreement = () => (
  <>
    I agree to the Quorvine <NewWindowLink href={getTermsOfServiceUrl()}>terms</NewWindowLink> and{' '}
    <NewWindowLink href={getPrivacyPolicyUrl()}>privacy policy</NewWindowLink>
  </>
);
