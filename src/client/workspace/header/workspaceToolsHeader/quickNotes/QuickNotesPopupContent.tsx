import { RootList } from '../../../rootList/RootList.tsx';
import { quickNotesCanDrop } from './quickNotesDrop.ts';

const placeholder = (
  <>
    Anything you add to Quick Notes
    <br /> on your phone will appear here
  </>
);

export const QuickNotesPopupContent = (props: { rootId: string; childIds: readonly string[] }) => (
  <RootList {...props} title="From your phone" canDrop={quickNotesCanDrop} placeholder={placeholder} />
);
