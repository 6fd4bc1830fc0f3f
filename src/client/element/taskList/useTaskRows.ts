import { useState } from 'react';
import { doesEditorJsonHaveText } from '#common/documentEditor/richContentQueries.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { IS_PILL_SHOWN } from '../task/pills/taskPillActions.ts';
import { makeTaskRowsSelector } from './taskListSelector.ts';

const saysSomething = (task: MaybeElement) =>
  doesEditorJsonHaveText(getTextContent(task)) || Object.values(IS_PILL_SHOWN).some((isShown) => isShown(task));

/** The empty to-dos at the end wait for somebody who can fill them. Whoever cannot is spared them. */
export function useTaskRows(rootId: string, canFill = true) {
  const [getRows] = useState(makeTaskRowsSelector);
  const rows = useAppSelector((state) => getRows(state, rootId));
  const count = useAppSelector((state) =>
    canFill ? rows.length : rows.findLastIndex(({ id }) => saysSomething(getElements(state).get(id))) + 1,
  );
  return count === rows.length ? rows : rows.slice(0, count);
}
