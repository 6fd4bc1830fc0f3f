/*
 * Finds the table tools' target; shallowEqual spares them a render when the selector returns a new
 * list holding the same cells.
 */
import { shallowEqual } from 'react-redux';
import { getSelectedShownCells } from '#client/element/table/tableSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';

export const getTableId = ({ selectedElementIds }: ToolViewProps) => selectedElementIds.first('');

export const useSelectedCells = (id: string) =>
  useAppSelector((state) => getSelectedShownCells(state, id), shallowEqual);
