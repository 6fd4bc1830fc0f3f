import { memo } from 'react';
import type { FieldError } from '#common/validation/validationTypes.ts';
import './FieldValidationMessages.scss';

export const FieldValidationMessages = memo(({ sanitisedError, id }: { sanitisedError?: FieldError; id?: string }) =>
  sanitisedError?.message ? (
    <div id={id} className="field-message error" role="alert">
      {sanitisedError.message}
    </div>
  ) : null,
);
