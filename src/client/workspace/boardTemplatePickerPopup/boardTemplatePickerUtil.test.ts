import { expect, it } from 'vitest';
import type { BoardTemplateEntry } from '#common/api/templatesApi.ts';
import { matchTemplate, sortMatchedTemplates } from './boardTemplatePickerUtil.ts';

const entry = (title: string, keywords?: string): BoardTemplateEntry => ({
  id: title,
  title,
  keywords,
  type: 'BUILT_IN',
});
const [weekly, project, plan] = [entry('My own weekly plan'), entry('Project plan'), entry('Plan', 'C++')];

it.each([
  ['plan', [], [plan, project, weekly]],
  ['plan', [weekly, project], [project, weekly, plan]],
  ['c++', [], [plan]],
  ['.*', [], []],
])('orders the matches of %j, pinned: %j', (query, pinned, expected) => {
  const matches = [weekly, project, plan].filter(matchTemplate(query));
  expect(matches.sort(sortMatchedTemplates(query, pinned))).toEqual(expected);
});
