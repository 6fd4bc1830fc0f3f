import { type ReactNode, type SubmitEvent, useEffect, useRef } from 'react';
import type { SegmentOption } from '#common/api/cmsApi.ts';
import { MAX_ANSWER_LENGTH } from './segmentAnswers.ts';

type PanelProps = { className: string; title: string; onSubmit: () => void; children: ReactNode };

export function SegmentPickerPanel({ className, title, onSubmit, children }: PanelProps) {
  // The heading takes the focus, which is gone with the button that led here.
  const headingRef = useRef<HTMLHeadingElement>(null);
  useEffect(() => headingRef.current?.focus(), []);

  function handleSubmit(event: SubmitEvent) {
    event.preventDefault();
    onSubmit();
  }

  return (
    <form className={`${className} SegmentPickerPanel segment-picker-panel-content`} onSubmit={handleSubmit}>
      <h2 ref={headingRef} tabIndex={-1}>
        {title}
      </h2>
      {children}
    </form>
  );
}

type TextEntryProps = { option: SegmentOption; value: string; onChange: (text: string) => void; onBlur?: () => void };

export function SegmentPickerTextEntry({ option, value, onChange, onBlur }: TextEntryProps) {
  const ref = useRef<HTMLInputElement>(null);
  useEffect(() => ref.current?.focus(), []);

  return (
    <input
      {...{ ref, value, onBlur }}
      className="other-input"
      aria-label={option.textEntryPlaceholder}
      placeholder={option.textEntryPlaceholder}
      maxLength={MAX_ANSWER_LENGTH}
      onChange={(event) => onChange(event.target.value)}
    />
  );
}
