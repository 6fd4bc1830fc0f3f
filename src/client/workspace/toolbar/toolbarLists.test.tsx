import { List } from 'immutable';
import { describe, expect, it } from 'vitest';
import { toElementRecord } from '#common/elements/elementRecord.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { buildElement } from '#common/elements/testing/elementBuilder.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { stateAfter } from '../../testing/stateAfter.ts';
import { getCurrentUser } from '../../user/currentUserSelector.ts';
import { DESKTOP_TOOLBAR_TYPE_PRIORITIES, getDesktopBaseToolListItems } from './config/desktopToolLists.ts';
import { ALL_APP_MODES, COLLAPSE_ORDER, TOOL_HEIGHT } from './config/toolbarToolConfigConstants.ts';
import { feedbackRequired } from './config/toolbarToolConfigUtils.ts';
import { DRAWING_TOOLS } from './config/toolDefinitions/toolbarDrawingToolConfig.ts';
import { MEDIA_TOOLS } from './config/toolDefinitions/toolbarMediaToolConfig.ts';
import { META_TOOLS } from './config/toolDefinitions/toolbarMetaToolConfig.ts';
import type {
  BaseToolLists,
  ToolbarItem,
  ToolbarSelection,
  ToolbarState,
  ToolbarToolDefinition,
} from './toolbarTypes.ts';
import { createToolbarList, getElementTypeToolsIntersection } from './utils/toolbarAvailableToolsUtils.ts';
import { collapseToolbarList } from './utils/toolbarCollapseUtils.ts';
import { rebuildToolbarStack } from './utils/toolbarStackUtils.ts';

const guest = getCurrentUser(stateAfter());
const element = (elementType: ElementType) => toElementRecord(buildElement({ id: elementType, elementType }));

const tool = (id: string, fields: Partial<ToolbarToolDefinition> = {}): ToolbarToolDefinition => ({
  id,
  height: TOOL_HEIGHT.SQUARE,
  appModeAvailability: ALL_APP_MODES,
  ...fields,
});

const select = (types: ElementType[], fields: Partial<ToolbarSelection> = {}): ToolbarSelection => ({
  selectedElements: List(types.map(element)),
  selectedElementIds: List(types),
  selectedChildElements: List(),
  currentUser: guest,
  permissions: PERMISSION_VALUES.FULL_ACCESS,
  hasEditorSelection: false,
  ...fields,
});

const toSources = (baseToolLists: BaseToolLists) => ({
  baseToolLists,
  toolbarTypePriorities: DESKTOP_TOOLBAR_TYPE_PRIORITIES,
});
const getIds = (tools: readonly { id: string }[]) => tools.map(({ id }) => id);

/** Reads like the toolbar: what the More tool holds stands in brackets. */
const describeItems = (items: readonly ToolbarItem[]) =>
  items.map(({ id, toolSettings }) => (toolSettings?.items ? `[${getIds(toolSettings.items)}]` : id)).join(' ');

describe('a list', () => {
  const selected = [
    tool('colour'),
    tool('align', { multiSelect: true }),
    tool('react', { permissionPredicate: feedbackRequired }),
    tool('never', { availabilityPredicate: () => false }),
    META_TOOLS.META_FAKE_TOOL,
  ];

  it.each([
    ['one element', select(['CARD']), ['colour', 'align', 'react', 'FAKE_TOOL']],
    ['two elements', select(['CARD', 'CARD']), ['align']],
    ['a commenter', select(['CARD'], { permissions: PERMISSION_VALUES.READ_AND_FEEDBACK }), ['react', 'FAKE_TOOL']],
    ['a reader', select(['CARD'], { permissions: PERMISSION_VALUES.READ_ONLY }), ['FAKE_TOOL']],
    ['a blocked user, without falling back', select(['CARD'], { permissions: -1 }), []],
  ])('holds the tools for %s', (_name, selection, expected) => {
    const list = createToolbarList(
      'editing-range',
      toSources({ 'create-element': [tool('note')], selected }),
      selection,
    );
    expect([list.type, getIds(list.items)]).toEqual(['selected', expected]);
  });

  it.each([
    [undefined, []],
    [{ original: 'pond.jpeg' }, ['IMAGE_EDIT', 'EDIT_DRAWING']],
  ])('edits and draws on a picture once there is one: %j', (image, expected) => {
    const tools = [MEDIA_TOOLS.IMAGE_EDIT, DRAWING_TOOLS.EDIT_DRAWING];
    const selectedElements = List([toElementRecord(buildElement({ elementType: 'IMAGE', content: { image } }))]);
    const list = createToolbarList('selected', toSources({ selected: tools }), select(['IMAGE'], { selectedElements }));
    expect(getIds(list.items)).toEqual(expected);
  });

  it('keeps for several types the tools that all have, as the first declares them', () => {
    const cardTools = [tool('colour', { name: 'Card color' }), tool('own'), tool('react')];
    const getTools = (type: ElementType) => (type === 'CARD' ? cardTools : [tool('react'), tool('colour')]);
    expect(getElementTypeToolsIntersection(new Set(['CARD', 'IMAGE']), null, getTools)).toEqual([
      cardTools[0],
      cardTools[2],
    ]);
  });

  it.each([
    [{}, 'ELEMENT_CARD [ELEMENT_CARD_HEADING]'],
    [{ 'CARD-HEADER': true }, 'ELEMENT_CARD ELEMENT_CARD_HEADING'],
    [{ CARD: false, 'CARD-HEADER': true }, 'ELEMENT_CARD_HEADING [ELEMENT_CARD]'],
  ])('offers the creation tools by the choice %j', (primaryTools, expected) => {
    const user = guest.setIn(['settings', 'primaryTools'], primaryTools);
    const tools = getDesktopBaseToolListItems(new Set(), null, user)['create-element'] ?? [];
    const noteTools = tools.filter(({ id }) => id.startsWith('ELEMENT_CARD'));
    const list = createToolbarList('create-element', toSources({ 'create-element': noteTools }), select([]));
    expect(describeItems(collapseToolbarList(list, 1000, 'large'))).toBe(expected);
  });
});

describe('the stack', () => {
  const getSources = ({ selectedElements }: ToolbarSelection) => {
    const type = selectedElements.first()?.get('elementType');
    return toSources({
      'create-element': [tool('create')],
      selected: [tool(`selected-${type}`)],
      editing: [tool('editing')],
      'editing-range': [tool('range')],
    });
  };
  const step = (stack: ToolbarState, selection: ToolbarSelection) =>
    rebuildToolbarStack(stack, {
      defaultToolbarType: 'create-element',
      selection,
      getSources,
      getParentTaskList: () => element('TASK_LIST'),
    });
  const stackAfter = (...selections: ToolbarSelection[]) =>
    selections.reduce(step, step({ focusIndex: 0, toolbars: [] }, select([])));

  const note = select(['CARD']);
  const editing = select(['CARD'], { editorKey: 'CARD' });
  const range = { ...editing, hasEditorSelection: true };

  it.each([
    ['a range, with its supporting lists', [range], 'create selected-CARD editing range'],
    ['a collapsed range', [range, editing], 'create selected-CARD editing'],
    ['a stale range without an editor', [range, { ...note, hasEditorSelection: true }], 'create selected-CARD'],
    ['a selection of another type', [note, select(['IMAGE'])], 'create selected-CARD selected-IMAGE'],
    ['a deselection', [range, select([])], 'create'],
    ['a selection that is left no tools', [note, select(['CARD', 'CARD'])], 'create'],
    ['an edited to-do', [select(['TASK'], { editorKey: 'TASK' })], 'create selected-TASK selected-TASK_LIST editing'],
  ])('follows %s', (_name, selections, expected) => {
    const { toolbars, focusIndex } = stackAfter(...selections);
    expect(toolbars.map(({ items }) => describeItems(items)).join(' ')).toBe(expected);
    expect(focusIndex).toBe(toolbars.length - 1);
  });

  it('hands the tools the newer of two selections that share a list', () => {
    const other = select(['CARD'], { selectedElementIds: List(['other']) });
    const { toolbars } = stackAfter(note, other);
    expect(toolbars).toHaveLength(2);
    expect(toolbars[1]?.capturedState).toBe(other);
  });
});

// A row is 64 px high at the large size.
it.each([
  [5 * 64, 'late early a b fixed'],
  [5 * 64 - 1, 'late a fixed [early,b]'],
  [3 * 64, 'late fixed [early,a,b]'],
  [-90, 'fixed [late,early,a,b]'],
  [3 * 64, 'b fixed [late,early,a]', 'b'],
])('collapses a list into %i px as "%s", keeping %s', (height, expected, keptId?: string) => {
  const selected = [
    tool('late', { collapseOrder: COLLAPSE_ORDER.LATE }),
    tool('early', { collapseOrder: COLLAPSE_ORDER.EARLY }),
    tool('a'),
    tool('b'),
    tool('fixed', { collapseOrder: COLLAPSE_ORDER.NEVER }),
    tool('dropped', { collapseOrder: COLLAPSE_ORDER.ALWAYS, collapseBehavior: 'hide' }),
  ];
  const list = createToolbarList('selected', toSources({ selected }), select(['CARD']));
  expect(describeItems(collapseToolbarList(list, height, 'large', keptId))).toBe(expected);
});
