import { memo } from 'react';
import type { FieldError } from '#common/validation/validationTypes.ts';
import { useHeldDuringPress } from '../../utils/react/useHeldDuringPress.ts';
import './FieldValidationMessages.scss';

type Props = { sanitisedError?: FieldError; id?: string };

/** Messages push down what follows, so none comes or goes during a click that has taken the focus from its field. */
export const FieldValidationMessages = memo(({ sanitisedError, id }: Props) => {
  const message = useHeldDuringPress(sanitisedError?.message);
  return message ? (
    <div id={id} className="field-message error" role="alert">
      {message}
    </div>
  ) : null;
});
