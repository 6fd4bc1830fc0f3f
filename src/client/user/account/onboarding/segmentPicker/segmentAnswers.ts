import { compact } from 'es-toolkit';
import type { SegmentOption } from '#common/api/cmsApi.ts';
import { USER_SEGMENT_CONTEXT_SKIPPED_ID, USER_SEGMENT_GENERIC_ID } from '#common/userSegments/userSegmentConstants.ts';
import type { UserChanges } from '#common/users/userModel.ts';

export const MAX_ANSWER_LENGTH = 60;

export type ContextAnswer = { id: string; text?: string };

/** The skills are in the order in which they were picked. */
export type SkillsAnswer = { skills: SegmentOption[]; otherSkill: string; companySize?: string };

export const SKIPPED: UserChanges = {
  segments: [USER_SEGMENT_CONTEXT_SKIPPED_ID],
  userSegment: USER_SEGMENT_GENERIC_ID,
};

const labelled = (label: string, text?: string) => text?.trim() && `${label}:${text.trim()}`;

export const toUserChanges = (
  context: ContextAnswer,
  { skills, otherSkill, companySize }: SkillsAnswer,
): UserChanges => ({
  userSegment: skills.find(({ showTextEntry }) => !showTextEntry)?.id ?? USER_SEGMENT_GENERIC_ID,
  segments: compact([
    context.id,
    labelled('context', context.text),
    ...skills.map(({ id, showTextEntry }) => (showTextEntry && labelled('skill', otherSkill)) || id),
    labelled('company-size', companySize),
  ]),
});
