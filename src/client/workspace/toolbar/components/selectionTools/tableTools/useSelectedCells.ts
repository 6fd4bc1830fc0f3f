import { shallowEqual } from 'react-redux';
import { getSelectedShownCells } from '../../../../../element/table/tableSelector.ts';
import { useAppSelector } from '../../../../../store/storeHooks.ts';
import type { ToolViewProps } from '../../../toolbarTypes.ts';

export const getTableId = ({ selectedElementIds }: ToolViewProps) => selectedElementIds.first('');

export const useSelectedCells = (id: string) =>
  useAppSelector((state) => getSelectedShownCells(state, id), shallowEqual);
