import { expect, it } from 'vitest';
import { applyActions, stateAfter } from '../../testing/stateAfter.ts';
import { endAttachMode, startAttachMode } from './attachMode/attachModeActions.ts';
import { dragEnd, dragStart, startReplaceMode } from './draggingActions.ts';
import {
  attachModeHoveredElementIdSelector,
  getDropState,
  getIsReplaceModeActive,
  getIsReplaceModeHovered,
  isAttachModeSelector,
  isDraggingSelector,
} from './draggingSelector.ts';
import { setDragModifierKeys } from './modifierKeys/modifierKeyActions.ts';
import { getIsCopyDrag } from './modifierKeys/modifierKeySelector.ts';

it('ends every mode with the drag, and keeps only the record of the drop until the next one', () => {
  const dropState = { droppedElementIds: ['a'] };
  const running = stateAfter(
    dragStart({ ids: ['a', 'b'] }),
    startReplaceMode('image'),
    startAttachMode('column', 'HOT_SPOT'),
    setDragModifierKeys({ altKey: true, ctrlKey: false, metaKey: false, shiftKey: false }),
  );
  const ended = applyActions(running, dragEnd(dropState));

  for (const isOn of [isDraggingSelector, getIsReplaceModeActive, isAttachModeSelector, getIsCopyDrag]) {
    expect([isOn(running), isOn(ended)]).toEqual([true, false]);
  }
  expect(getIsReplaceModeHovered(ended, {})).toBe(false);
  expect(getDropState(ended, { elementId: 'a' })).toBe(dropState);
  expect(getDropState(ended, { elementId: 'b' })).toBeNull();
  expect(getDropState(applyActions(ended, dragStart()), { elementId: 'a' })).toBeNull();
});

it.each([
  [['inner'], 'outer'],
  [['outer'], 'inner'],
  [['never entered'], 'inner'],
  [['inner', 'outer'], null],
])('after leaving %j, attaches to %s', (left, expected) => {
  const state = stateAfter(
    startAttachMode('outer', 'HOT_SPOT'),
    startAttachMode('inner', 'HOT_SPOT'),
    ...left.map(endAttachMode),
  );
  expect(attachModeHoveredElementIdSelector(state)).toBe(expected);
  expect(isAttachModeSelector(state)).toBe(expected !== null);
});
