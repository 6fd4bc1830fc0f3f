import { RootList } from '#client/workspace/rootList/RootList.tsx';
import { QuickNotesEmptyPlaceholder } from './QuickNotesEmptyPlaceholder.tsx';
import { quickNotesCanDrop } from './quickNotesDrop.ts';

export const QuickNotesPopupContent = (props: { rootId: string; childIds: readonly string[] }) => (
  <RootList
    {...props}
    title="From your phone"
    titleClassName="quick-notes-popup-title"
    listClassName="QuickNotesScrollableList"
    canDrop={quickNotesCanDrop}
    placeholder={<QuickNotesEmptyPlaceholder />}
  />
);
