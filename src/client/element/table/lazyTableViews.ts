import { createElement } from 'react';
import { TABLE_EDITOR_KEYS } from '#common/table/tableConstants.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { EarlyTyping } from '../editing/EarlyTyping.tsx';

export const earlyCellTyping = createElement(EarlyTyping, {
  editorKey: TABLE_EDITOR_KEYS.GRID,
  takesTabs: true,
  loadSave: async () => (await import('./tableActions.ts')).enterTexts,
});

export const LazyTableContainer = lazyView(
  async () => (await import('./TableContainer.tsx')).TableContainer,
  earlyCellTyping,
);

export const LazyTable = lazyView(async () => (await import('./Table.tsx')).Table);
