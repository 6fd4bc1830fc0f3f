import { useState } from 'react';
import { PopupBoardSectionFocusManager } from '../../element/selection/PopupBoardSectionFocusManager.tsx';
import { getCurrentFocus } from '../../focus/focusSelector.ts';
import { Specimen } from '../../gallery/Specimen.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { createPortalComponent, PortalName } from '../../structural/createPortalComponent.tsx';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { LinkButton } from '../buttons/LinkButton.tsx';
import { StyledButton } from '../buttons/StyledButton.tsx';
import { makeStringIconDef } from '../elementIcon/elementIconUtils.ts';
import { GenericErrorModal } from '../error/GenericErrorModal.tsx';
import { BoardListItem } from './listItems/BoardListItem.tsx';
import { ListItemBoardIcon } from './listItems/ListItemBoardIcon.tsx';
import { PopupList, PopupPanelAsideSection } from './types/popupLayouts.tsx';

const BOARDS = [
  { id: 'home', meta: { rootBoardType: 'WORKSPACE' }, content: { title: 'Home' } },
  { id: 'garden', content: { title: 'Courtyard garden', color: '#147a70', icon: makeStringIconDef('cg') } },
] as const;

const { Portal, PortalMountPoint } = createPortalComponent(PortalName.Sheet);

export function PopupLayouts() {
  const gridSize = useAppSelector(getGridSize);
  return (
    <>
      <Specimen label="List of boards" stacked>
        <PopupList title="Recent boards" actions={<LinkButton>Clear</LinkButton>}>
          {BOARDS.map((board, index) => (
            <li key={board.id}>
              <BoardListItem
                board={board}
                active={index === 1}
                figure={<ListItemBoardIcon element={board} gridSize={gridSize} />}
              >
                {board.content.title}
              </BoardListItem>
            </li>
          ))}
          <li>
            <BoardListItem />
          </li>
        </PopupList>
      </Specimen>
      <Specimen label="Section with an aside" stacked>
        <PopupPanelAsideSection asideChildren="Editors">
          Mira, Tomas and two more can change this board.
        </PopupPanelAsideSection>
      </Specimen>
    </>
  );
}

export function SectionsAndPortals() {
  const focus = useAppSelector(getCurrentFocus);
  const [shown, setShown] = useState<'section' | 'portal' | 'error'>();
  const toggle = (name: typeof shown) => () => setShown(shown === name ? undefined : name);
  return (
    <Specimen label={`The keyboard is in ${focus}`} stacked>
      <StyledButton onClickFn={toggle('section')}>Section of its own</StyledButton>
      <StyledButton onClickFn={toggle('portal')}>Portal</StyledButton>
      <StyledButton onClickFn={toggle('error')}>Page-filling error</StyledButton>
      <PortalMountPoint />
      {shown === 'section' && <PopupBoardSectionFocusManager section="INBOX">Unsorted</PopupBoardSectionFocusManager>}
      {shown === 'portal' && <Portal>Shown in the mount point</Portal>}
      {shown === 'error' && <GenericErrorModal error={{ code: 'EXAMPLE' }} showActions close={toggle('error')} />}
    </Specimen>
  );
}
