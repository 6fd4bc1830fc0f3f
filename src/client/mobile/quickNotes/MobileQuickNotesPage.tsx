import { useEffect } from 'react';
import { useDraftRecovery } from '../../element/drafts/useDraftRecovery.ts';
import { getNativePlugin } from '../../platform/nativePlugins.ts';
import { useLockScreenOrientationPortrait } from '../../platform/screenOrientation/useLockScreenOrientationPortrait.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { QuickNotesEmptyPlaceholder } from '../../workspace/header/workspaceToolsHeader/quickNotes/QuickNotesEmptyPlaceholder.tsx';
import { quickNotesCanDrop } from '../../workspace/header/workspaceToolsHeader/quickNotes/quickNotesDrop.ts';
import { getQuickNotesChildIds } from '../../workspace/header/workspaceToolsHeader/quickNotes/quickNotesSelector.ts';
import { RootList } from '../../workspace/rootList/RootList.tsx';
import { MobileQuickAddSheet } from './MobileQuickAddSheet.tsx';
import './MobileQuickNotesPage.scss';

export function MobileQuickNotesPage({ rootId }: { rootId: string }) {
  const childIds = useAppSelector(getQuickNotesChildIds);
  useLockScreenOrientationPortrait(true);
  useDraftRecovery(rootId);
  useEffect(() => void getNativePlugin('NavigationPlugin')?.onQuicknotesNavigation(), []);

  return (
    <main className="MobileQuickNotesPage">
      <RootList
        title="Quick notes"
        listClassName="MobilePageBody QuickNotesScrollableList quick-notes-scrollable-list-container"
        rootId={rootId}
        childIds={childIds}
        canDrop={quickNotesCanDrop}
        placeholder={<QuickNotesEmptyPlaceholder />}
      />
      <MobileQuickAddSheet rootId={rootId} />
    </main>
  );
}
