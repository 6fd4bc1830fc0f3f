import { xor } from 'es-toolkit';
import { type SyntheticEvent, useState } from 'react';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { CheckboxInput } from '#client/components/form/fields/CheckboxInput.tsx';
import { Modal } from '#client/components/modal/Modal.tsx';
import { modalClosed } from '#client/components/modal/modalActions.ts';
import { ModalName } from '#client/components/modal/modalConstants.ts';
import { getModalState } from '#client/components/modal/modalSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { http } from '#client/utils/services/http/http.ts';
import { AI_FEEDBACK_OPTIONS, type AiFeedbackType } from '#common/ai/aiModerationConstants.ts';
import { AI_FEEDBACK_ROUTE, MAX_TYPED_TEXT_LENGTH } from '#common/api/aiApi.ts';
import './AiAssistantReportFeedbackModal.scss';

const getReportSubject = getModalState(ModalName.AI_REPORT_FEEDBACK);

export function AiAssistantReportFeedbackModal() {
  const dispatch = useAppDispatch();
  const subject = useAppSelector(getReportSubject);
  const [feedbackCategories, setFeedbackCategories] = useState<AiFeedbackType[]>([]);
  const [text, setText] = useState('');
  const [status, setStatus] = useState<'sending' | 'sent' | 'failed'>();
  const close = () => dispatch(modalClosed(ModalName.AI_REPORT_FEEDBACK));

  function handleSubmit(event: SyntheticEvent) {
    event.preventDefault();
    setStatus('sending');
    http({ url: AI_FEEDBACK_ROUTE, method: 'post', data: { ...subject?.toJS(), feedbackCategories, text } }).then(
      () => setStatus('sent'),
      () => setStatus('failed'),
    );
  }

  return (
    <Modal className="AiAssistantReportFeedbackModal" modalName={ModalName.AI_REPORT_FEEDBACK} close={close} overlay>
      <h1>Leave feedback</h1>
      {status === 'sent' ? (
        <p role="status">Thank you. Your feedback has been sent.</p>
      ) : (
        <form onSubmit={handleSubmit}>
          {AI_FEEDBACK_OPTIONS.map(({ id, title }) => (
            <CheckboxInput
              key={id}
              name={id}
              label={<label htmlFor={id}>{title}</label>}
              checked={feedbackCategories.includes(id)}
              onChange={() => setFeedbackCategories(xor(feedbackCategories, [id]))}
            />
          ))}
          <textarea
            aria-label="Details"
            placeholder="Tell us more (optional)"
            maxLength={MAX_TYPED_TEXT_LENGTH}
            value={text}
            onChange={(event) => setText(event.target.value)}
          />
          {status === 'failed' && <p role="alert">Your feedback could not be sent. Please try again.</p>}
          <StyledButton
            type="submit"
            className="primary"
            busy={status === 'sending'}
            disabled={status === 'sending' || (feedbackCategories.length === 0 && !text.trim())}
          >
            Send feedback
          </StyledButton>
        </form>
      )}
    </Modal>
  );
}
