import { isColorNaming } from '#common/colorSwatches/isColorNaming.ts';
import { getTextBases } from '#common/documentEditor/merge/textBases.ts';
import type { ElementUpdate } from '#common/elements/elementActionTypes.ts';
import type { ElementContent } from '#common/elements/elementModel.ts';
import { getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import { mapElementUpdates } from '../element/actions/mapElementUpdates.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import type { AppMiddleware, RootState } from './storeTypes.ts';

function createBaseWriter(state: RootState) {
  /** What the entries so far have written: the next one starts from there. */
  const written = new Map<string, ElementContent>();

  return ({ textBases: _earlier, ...update }: ElementUpdate): ElementUpdate => {
    const element = getElements(state).get(update.id);
    if (!element || isColorNaming(update.changes)) return update;
    const before = written.get(update.id) ?? {};
    const textBases = getTextBases(update.changes ?? {}, (key) => before[key] ?? getContentField(element, key));
    written.set(update.id, { ...before, ...update.changes });
    return textBases ? { ...update, textBases } : update;
  };
}

/** Says of every local change of a text from which one it was made, so that it can be merged with other people's. */
export const addTextBasesMiddleware: AppMiddleware =
  ({ getState }) =>
  (next) =>
  (action) =>
    next(action.remote ? action : mapElementUpdates(action, createBaseWriter(getState())));
