import { IN_LIST_MODE, type InListMode } from './listTypes.ts';

export const isInColumnList = (mode?: InListMode | null) => mode === IN_LIST_MODE.IN_LIST_COLUMN;
export const isInDocumentModeList = (mode?: InListMode | null) => mode === IN_LIST_MODE.IN_LIST_DOCUMENT_MODE;
