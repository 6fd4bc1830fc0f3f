import type { RelevantSegmentData, SegmentOption, SegmentPickerData } from '#common/api/cmsApi.ts';
import { USER_SEGMENT_OTHER_CONTEXT_ID } from '#common/userSegments/userSegmentConstants.ts';

const SKILLS = {
  design: { title: 'Design', boards: ['Brand moodboard', 'Website redesign'] },
  writing: { title: 'Writing', boards: ['Story outline', 'Characters'] },
  film: { title: 'Film and video', boards: ['Storyboard', 'Shoot plan'] },
  photography: { title: 'Photography', boards: ['Shot list', 'Portrait moodboard'] },
  marketing: { title: 'Marketing', boards: ['Spring campaign', 'Content calendar'] },
  product: { title: 'Product and software', boards: ['Roadmap', 'Feature ideas'] },
  research: { title: 'Research', boards: ['Reading list', 'Interview notes'] },
  management: { title: 'Project planning', boards: ['Project plan', 'Team goals'] },
  teaching: { title: 'Teaching', boards: ['Lesson plans', 'Course outline'] },
  art: { title: 'Art and crafts', boards: ['Inspiration', 'Next piece'] },
  games: { title: 'Games', boards: ['Game concept', 'World map'] },
  home: { title: 'Home and garden', boards: ['New kitchen', 'Garden plan'] },
  travel: { title: 'Travel and events', boards: ['Summer trip', 'Party plan'] },
};

const GENERIC_BOARD_TITLES = ['My first project', 'Ideas'];

const listSkills = (...ids: (keyof typeof SKILLS)[]): SegmentOption[] => [
  ...ids.map((id) => ({ id, title: SKILLS[id].title })),
  { id: 'other-skill', title: 'Something else', showTextEntry: true, textEntryPlaceholder: 'What is it?' },
];

export const SEGMENTS: SegmentPickerData = {
  contextPanelTitle: 'Welcome! What brings you to Quorvine?',
  contexts: [
    {
      id: 'work',
      title: 'Work',
      skillsConfig: {
        skillsPanelTitle: 'What kind of work do you do?',
        skills: listSkills('design', 'marketing', 'product', 'management', 'writing', 'film', 'research'),
        companySizeTitle: 'How many people work with you?',
        companySizeOptions: [
          { id: '1', title: 'Just me' },
          { id: '2-10', title: '2–10' },
          { id: '11-100', title: '11–100' },
          { id: '101+', title: 'Over 100' },
        ],
      },
    },
    {
      id: 'education',
      title: 'School or university',
      skillsConfig: {
        skillsPanelTitle: 'What do you study or teach?',
        skills: listSkills('design', 'art', 'writing', 'film', 'product', 'research', 'teaching'),
      },
    },
    {
      id: 'personal',
      title: 'Personal projects',
      skillsConfig: {
        skillsPanelTitle: 'What are your projects about?',
        skills: listSkills('writing', 'art', 'photography', 'film', 'games', 'home', 'travel'),
      },
    },
    {
      id: USER_SEGMENT_OTHER_CONTEXT_ID,
      title: 'Something else',
      showTextEntry: true,
      textEntryPlaceholder: 'Tell us in a few words',
      skillsConfig: {
        skillsPanelTitle: 'What would you like to work on?',
        skills: listSkills('design', 'writing', 'art', 'management', 'research', 'home', 'travel'),
      },
    },
  ],
};

const boardTitlesBySkill = new Map(Object.entries(SKILLS).map(([id, { boards }]) => [id, boards]));

/** The skill that was picked first counts. */
export const getMostRelevantSegment = (segments: string[]): RelevantSegmentData => ({
  suggestedBoardTitles: segments.map((id) => boardTitlesBySkill.get(id)).find(Boolean) ?? GENERIC_BOARD_TITLES,
});
