import { xor } from 'es-toolkit';
import { useState } from 'react';
import { Button } from '#client/components/buttons/Button.tsx';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { Checkbox } from '#client/components/form/fields/Checkbox.tsx';
import { classNames } from '#client/utils/classNames.ts';
import type { SegmentOption, SegmentSkillsConfig } from '#common/api/cmsApi.ts';
import { SegmentPickerPanel, SegmentPickerTextEntry } from './SegmentPickerPanel.tsx';
import type { SkillsAnswer } from './segmentAnswers.ts';

type SkillsPanelProps = SegmentSkillsConfig & { onSubmit: (answer: SkillsAnswer) => void };

export function SegmentPickerSkillsPanel({ skills, companySizeOptions = [], onSubmit, ...titles }: SkillsPanelProps) {
  const [skillIds, setSkillIds] = useState<string[]>([]);
  const [otherSkill, setOtherSkill] = useState('');
  const [companySize, setCompanySize] = useState<string>();

  function submit() {
    const picked = skillIds.flatMap((id) => skills.filter((skill) => skill.id === id));
    onSubmit({ skills: picked, otherSkill, companySize });
  }

  function renderSkill(skill: SegmentOption) {
    const selected = skillIds.includes(skill.id);
    return (
      <label key={skill.id} className={classNames('choice segment-picker-skill', { selected })}>
        <input
          type="checkbox"
          className="checkbox-input"
          aria-label={skill.title}
          checked={selected}
          onChange={() => setSkillIds(xor(skillIds, [skill.id]))}
        />
        <Checkbox checked={selected} />
        {skill.showTextEntry && selected ? (
          <SegmentPickerTextEntry option={skill} value={otherSkill} onChange={setOtherSkill} />
        ) : (
          <span className="skill-title">{skill.title}</span>
        )}
      </label>
    );
  }

  const renderCompanySize = ({ id, title }: SegmentOption) => (
    <Button
      key={id}
      className={classNames('choice select-company-size', { selected: id === companySize })}
      aria-pressed={id === companySize}
      onClick={() => setCompanySize(id === companySize ? undefined : id)}
    >
      {title}
    </Button>
  );

  return (
    <SegmentPickerPanel className="SegmentPickerSkillsPanel" title={titles.skillsPanelTitle} onSubmit={submit}>
      <div className="skills-list">{skills.map(renderSkill)}</div>
      {companySizeOptions.length > 0 && (
        <>
          <h3>{titles.companySizeTitle}</h3>
          <div className="company-size-list">{companySizeOptions.map(renderCompanySize)}</div>
        </>
      )}
      <StyledButton
        type="submit"
        className="primary submit-button segment-picker-footer"
        disabled={skillIds.length === 0}
      >
        Get started
      </StyledButton>
    </SegmentPickerPanel>
  );
}
