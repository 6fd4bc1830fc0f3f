import { expect, it } from 'vitest';
import { stateAfter } from '../../testing/stateAfter.ts';
import { setElementLocalData, setMultipleElementsLocalData } from './elementLocalDataActions.ts';
import { getElementLocalData } from './elementLocalDataSelector.ts';

it('lays updates over an element’s local data in their order', () => {
  const state = stateAfter(
    setElementLocalData({ id: 'a', data: { error: 'timeout' } }),
    setMultipleElementsLocalData({
      updates: [
        { id: 'a', data: { hidden: true } },
        { id: 'a', data: { hidden: false } },
      ],
    }),
  );
  expect(getElementLocalData(state, { elementId: 'a' })?.toObject()).toEqual({ error: 'timeout', hidden: false });
});
