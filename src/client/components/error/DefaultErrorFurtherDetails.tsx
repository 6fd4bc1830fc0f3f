/*
 * Draws the folded part of an error view, which asks the user to contact support and offers the
 * error's details as text. The text comes from `getErrorDetails`, or from the default when the
 * caller gives none, and both the button and the field copy it through the same ref.
 */
import { type ReactNode, useRef } from 'react';
import { CONTACT_SUPPORT_LINK } from '../../analytics/supportChat/contactSupportLink.ts';
import { copyInputText } from '../../utils/dom/copyInputText.ts';
import { SuccessTransitionButton } from '../form/fields/SuccessTransitionButton.tsx';

/**
 * Anything can be thrown, so only a real `Error` is asked for its stack; a thrown null gives
 * "Error: null" and "Stack: undefined".
 */
export const getDefaultErrorDetails = ({ error }: { error?: unknown }) =>
  `Error: ${String(error)}\nStack: ${error instanceof Error ? error.stack : undefined}`;

/**
 * `NoInfer` keeps the callback from deciding what `Region` is; it has to accept the region that
 * the other props describe.
 */
export type ErrorDetailsProps<Region> = Region & {
  error?: unknown;
  /** The text that is offered for copying. */
  getErrorDetails?: (props: NoInfer<Region> & { error?: unknown }) => string;
  furtherDetails?: ReactNode;
};

export function DefaultErrorFurtherDetails<Region extends object>(props: ErrorDetailsProps<Region>) {
  const { getErrorDetails = getDefaultErrorDetails, furtherDetails } = props;
  const fieldRef = useRef<HTMLTextAreaElement>(null);
  // Gives false when the field is not mounted, otherwise the outcome of `copyInputText`.
  const copy = async () => !!fieldRef.current && copyInputText(fieldRef.current);

  return (
    <details>
      <summary>Otherwise</summary>
      <div className="info">
        <p className="support-message">
          Please&nbsp;<a {...CONTACT_SUPPORT_LINK}>contact support</a>&nbsp;and provide them with the following
          information:
        </p>
        {furtherDetails}
        <SuccessTransitionButton className="clipboard" successText="Copied" onClick={copy}>
          Copy to clipboard
        </SuccessTransitionButton>
        <textarea
          ref={fieldRef}
          aria-label="Error details"
          readOnly
          value={getErrorDetails(props)}
          onFocus={(event) => event.currentTarget.select()}
          onClick={copy}
        />
      </div>
    </details>
  );
}
