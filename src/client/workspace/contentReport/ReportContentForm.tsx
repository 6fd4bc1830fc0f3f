import { type SyntheticEvent, useState } from 'react';
import {
  CONTENT_REPORT_SOURCE,
  type ContentReportRequest,
  MAX_REPORT_DETAILS_LENGTH,
} from '#common/api/contentReportsApi.ts';
import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import { FormRow } from '../../components/form/FormRow.tsx';
import { CheckboxInput } from '../../components/form/fields/CheckboxInput.tsx';
import { FormInput } from '../../components/form/fields/FormInput.tsx';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUserEmail } from '../../user/currentUserSelector.ts';
import { describeFailure } from '../../utils/errorUtil.ts';
import { submitContentReport } from './reportContentModalActions.ts';
import './ReportContentForm.scss';

const REASONS = [
  ['SPAM', 'It is spam'],
  ['PHISHING', 'It tries to steal passwords or personal details'],
  ['OTHER', 'Something else'],
] as const;

export function ReportContentForm({ boardId, close }: { boardId: string; close?: () => void }) {
  const dispatch = useAppDispatch();
  const ownEmail = useAppSelector(getCurrentUserEmail);
  const [reason, setReason] = useState<ContentReportRequest['reason']>();
  const [otherDetails, setOtherDetails] = useState('');
  const [contactUser, setContactUser] = useState(false);
  const [email, setEmail] = useState(ownEmail ?? '');
  const [outcome, setOutcome] = useState<'sending' | 'sent' | { error: string }>();

  function handleSubmit(event: SyntheticEvent) {
    event.preventDefault();
    if (!reason || outcome === 'sending') return;
    setOutcome('sending');
    const report = { boardId, reason, otherDetails, contactUser, email: contactUser ? email : undefined };
    dispatch(submitContentReport({ ...report, source: CONTENT_REPORT_SOURCE.USER })).then(
      () => setOutcome('sent'),
      (error) => setOutcome({ error: describeFailure(error, 'The report could not be sent. Please try again.') }),
    );
  }

  if (outcome === 'sent') {
    return (
      <div className="ReportContentForm">
        <h1>Thank you for your report</h1>
        <p>We will look at this board. Its owner is not told who reported it.</p>
        <StyledButton className="primary" onClick={close} autoFocus>
          Done
        </StyledButton>
      </div>
    );
  }

  return (
    <form className="ReportContentForm" onSubmit={handleSubmit}>
      <h1>Report inappropriate content</h1>
      <fieldset>
        <legend>What is wrong with this board?</legend>
        {REASONS.map(([value, label]) => (
          <label key={value}>
            <input type="radio" name="reason" required checked={reason === value} onChange={() => setReason(value)} />
            {label}
          </label>
        ))}
      </fieldset>
      <FormRow name="otherDetails" label={reason === 'OTHER' ? 'Details' : 'Details (optional)'}>
        <textarea
          id="otherDetails"
          rows={4}
          required={reason === 'OTHER'}
          maxLength={MAX_REPORT_DETAILS_LENGTH}
          value={otherDetails}
          onChange={({ target }) => setOtherDetails(target.value)}
        />
      </FormRow>
      <CheckboxInput
        name="contactUser"
        checked={contactUser}
        onChange={setContactUser}
        label={<label htmlFor="contactUser">You may contact me about this</label>}
      />
      {contactUser && (
        <FormRow name="email" label="Email address">
          <FormInput
            name="email"
            type="email"
            required
            value={email}
            onChange={({ target }) => setEmail(target.value)}
          />
        </FormRow>
      )}
      {typeof outcome === 'object' && <p role="alert">{outcome.error}</p>}
      <StyledButton type="submit" className="primary" busy={outcome === 'sending'}>
        Send report
      </StyledButton>
    </form>
  );
}
