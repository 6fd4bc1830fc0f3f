/*
 * An error view that blames a browser extension and advises disabling it, with the same details
 * for support as the default view.
 */
import { DefaultErrorFurtherDetails, type ErrorDetailsProps } from './DefaultErrorFurtherDetails.tsx';
import { ErrorRendererFrame, RefreshPageLink } from './ErrorRendererFrame.tsx';

/**
 * It does not examine the error; whether the extension is the likely cause has to be decided by
 * whoever renders it.
 */
export function GrammarlyErrorRenderer<Region extends object>(props: ErrorDetailsProps<Region>) {
  return (
    <ErrorRendererFrame className="ElementErrorRenderer GrammarlyErrorRenderer">
      <div className="error-message">
        <h3>A Grammarly error occurred within this card</h3>
        <div className="refresh-message">
          <p>Grammarly is known to cause issues within Quorvine.</p>
          <p>
            If you're using the Grammarly browser extension, please try disabling it and <RefreshPageLink />.
          </p>
        </div>
      </div>
      <DefaultErrorFurtherDetails<Region> {...props} />
    </ErrorRendererFrame>
  );
}
