import { expect, it } from 'vitest';
import { getVisibleTools, type ToolColumn } from './collapsableToolsUtils.ts';

// With its spacing a tool takes 50 px. The More tool takes 41.
const toolsConfig = { default: { height: { large: 32 } } };

it.each<[string, Partial<ToolColumn>, string[]]>([
  ['the first of the collapse order leaves first', { availableHeight: 192 }, ['X', 'B', 'Y']],
  ['an exact fit is no fit', { availableHeight: 191 }, ['X', 'Y']],
  ['other content takes its share', { availableHeight: 192, unavailableHeight: 50 }, ['X', 'Y']],
  [
    'a placed More tool reserves nothing',
    { availableHeight: 101, availableTools: ['X', 'MORE_TOOL'] },
    ['X', 'MORE_TOOL'],
  ],
  [
    'a small tool does not slip in behind one that did not fit',
    { availableHeight: 170, toolsConfig: { ...toolsConfig, A: { height: { large: 1 } } } },
    ['X', 'Y'],
  ],
  [
    'a tool that is always collapsed leaves its room to the next',
    { availableHeight: 192, toolsConfig: { ...toolsConfig, X: { alwaysCollapsed: true } } },
    ['A', 'B', 'Y'],
  ],
  [
    'before it is measured only what is always visible shows',
    { toolsConfig: { ...toolsConfig, A: { alwaysVisiblePredicate: () => true } } },
    ['A'],
  ],
])('in a tool column %s', (_name, column, expected) => {
  const tools = { availableTools: ['A', 'X', 'B', 'Y'], collapseOrder: ['A', 'unknown', 'B'], toolsConfig };
  expect(getVisibleTools({ ...tools, gridSizeName: 'large', ...column })).toEqual(expected);
});
