import { useState } from 'react';
import type { SegmentPickerData } from '#common/api/cmsApi.ts';
import type { UserChanges } from '#common/users/userModel.ts';
import { SegmentPickerContextPanel } from './SegmentPickerContextPanel.tsx';
import { SegmentPickerHeader } from './SegmentPickerHeader.tsx';
import { SegmentPickerSkillsPanel } from './SegmentPickerSkillsPanel.tsx';
import { type ContextAnswer, toUserChanges } from './segmentAnswers.ts';

type SegmentPickerProps = {
  data: SegmentPickerData;
  companySizeTitleOverride?: string;
  onSubmit: (changes: UserChanges) => void;
  /** A picker that cannot be skipped has no header. */
  onSkip?: () => void;
};

/** Each panel holds its own answers, so going back clears them. */
export function SegmentPicker({ data, companySizeTitleOverride, onSubmit, onSkip }: SegmentPickerProps) {
  const [context, setContext] = useState<ContextAnswer>();
  const skillsConfig = data.contexts.find(({ id }) => id === context?.id)?.skillsConfig;

  return (
    <div className="SegmentPicker">
      {onSkip && (
        <SegmentPickerHeader stepNumber={context ? 2 : 1} onBack={() => setContext(undefined)} onSkip={onSkip} />
      )}
      {context && skillsConfig ? (
        <SegmentPickerSkillsPanel
          {...skillsConfig}
          companySizeTitle={companySizeTitleOverride ?? skillsConfig.companySizeTitle}
          onSubmit={(skills) => onSubmit(toUserChanges(context, skills))}
        />
      ) : (
        <SegmentPickerContextPanel {...data} onSelect={setContext} />
      )}
    </div>
  );
}
