import { COLUMN_DEFAULT_TITLE } from '#common/columns/columnConstants.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { normaliseTitle } from '#common/utils/stringUtil.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { ElementTitle } from '../ElementTitle.tsx';
import type { ElementContainerProps } from '../elementViewTypes.ts';

export function ColumnTitle(props: ElementContainerProps) {
  const { elementId, element } = props;
  const dispatch = useAppDispatch();

  function save(edit: { title: string }) {
    const title = normaliseTitle(edit.title);
    if (title === getTitle(element)) return;
    dispatch(updateElement({ id: elementId, changes: { title } }));
  }

  return <ElementTitle {...props} initialValue={COLUMN_DEFAULT_TITLE} onUpdate={save} />;
}
