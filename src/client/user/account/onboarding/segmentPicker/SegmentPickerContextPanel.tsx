import { useState } from 'react';
import { Button } from '#client/components/buttons/Button.tsx';
import { LinkButton } from '#client/components/buttons/LinkButton.tsx';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { classNames } from '#client/utils/classNames.ts';
import type { SegmentOption, SegmentPickerData } from '#common/api/cmsApi.ts';
import { USER_SEGMENT_OTHER_CONTEXT_ID } from '#common/userSegments/userSegmentConstants.ts';
import { SegmentPickerPanel, SegmentPickerTextEntry } from './SegmentPickerPanel.tsx';
import type { ContextAnswer } from './segmentAnswers.ts';

type ContextPanelProps = SegmentPickerData & { onSelect: (answer: ContextAnswer) => void };

export function SegmentPickerContextPanel({ contextPanelTitle, contexts, onSelect }: ContextPanelProps) {
  // Undefined while the field is closed.
  const [text, setText] = useState<string>();
  const isTyping = text !== undefined;
  const stopTyping = () => setText(undefined);

  const renderContext = (context: SegmentOption) =>
    context.showTextEntry && isTyping ? (
      <div key={context.id} className="choice selected input-editing">
        <SegmentPickerTextEntry
          option={context}
          value={text}
          onChange={setText}
          onBlur={text ? undefined : stopTyping}
        />
        <LinkButton className="secondary" onClick={stopTyping}>
          Cancel
        </LinkButton>
      </div>
    ) : (
      <Button
        key={context.id}
        className={classNames('choice select-context', context.showTextEntry ? 'select-context-other' : 'has-next')}
        disabled={Boolean(text)}
        onClick={() => (context.showTextEntry ? setText('') : onSelect({ id: context.id }))}
      >
        {context.title}
      </Button>
    );

  return (
    <SegmentPickerPanel
      className="SegmentPickerContextPanel"
      title={contextPanelTitle}
      onSubmit={() => onSelect({ id: USER_SEGMENT_OTHER_CONTEXT_ID, text })}
    >
      <div className="contexts-list">{contexts.map(renderContext)}</div>
      <StyledButton
        type="submit"
        className={classNames('primary submit-button segment-picker-footer', { hidden: !isTyping })}
        disabled={!text?.trim()}
      >
        Continue
      </StyledButton>
    </SegmentPickerPanel>
  );
}
