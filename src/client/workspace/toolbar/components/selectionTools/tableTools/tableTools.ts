import { CellTextStyleTool } from './CellTextStyleTool.tsx';
import { CellTypeTool } from './CellTypeTool.tsx';
import {
  AddColumnTool,
  AddRowTool,
  TableCellAlignmentTool,
  TableCellColorTool,
  TableCellFormulaTool,
} from './cellTools.tsx';

/** The table tools are always shown together, and so are loaded together. */
export const TABLE_TOOL_VIEWS = {
  CellTextStyleTool,
  CellTypeTool,
  TableCellColorTool,
  TableCellFormulaTool,
  TableCellAlignmentTool,
  AddColumnTool,
  AddRowTool,
};
