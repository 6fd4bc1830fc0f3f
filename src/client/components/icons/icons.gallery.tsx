/*
 * Shows the icons of the large light set by name, and the folder, paper and logo in several
 * states. Icons and pictures both follow the theme or grid size in the store.
 */
import { Specimen } from '../../gallery/Specimen.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { globalGridSizeSelector } from '../../utils/grid/gridSizeSelector.ts';
import { ElementFolderIcon } from '../folderIcon/ElementFolderIcon.tsx';
import { ElementPaperIcon } from '../paperIcon/ElementPaperIcon.tsx';
import { Icon } from './Icon.tsx';
import { isIconName } from './iconSets.ts';
import { lightLargeIcons } from './light/large/index.ts';
import { QuorvineLogo } from './QuorvineLogo.tsx';
import './icons.gallery.scss';

/**
 * The large light set defines `IconName`, so the filter drops nothing; it narrows the strings to
 * the type that `Icon` accepts.
 */
const NAMES = Object.keys(lightLargeIcons).filter(isIconName).sort();

/**
 * No size is passed, so each picture comes from the chain in use and may be smaller than the large
 * one.
 */
export const Icons = () => (
  <ul className="IconGallery">
    {NAMES.map((name) => (
      <li key={name}>
        <Icon name={name} />
        {name}
      </li>
    ))}
  </ul>
);

/**
 * Folder and paper take the grid size as a prop, so it is read here once for all of them.
 */
export function Pictures() {
  const gridSize = useAppSelector(globalGridSizeSelector);
  return (
    <>
      <Specimen label="Folder, plain and selected">
        <ElementFolderIcon gridSize={gridSize} iconElement={<Icon name="play-arrow" />} />
        <ElementFolderIcon gridSize={gridSize} className="selected" />
      </Specimen>
      <Specimen label="Paper: selected, in a list, in a document">
        <ElementPaperIcon gridSize={gridSize} className="selected" />
        <ElementPaperIcon gridSize={gridSize} inList iconElement={<Icon name="link-icon" />} />
        <ElementPaperIcon gridSize={gridSize} documentMode />
      </Specimen>
      <Specimen label="Logo">
        <QuorvineLogo />
        <QuorvineLogo size={32} animate={false} />
      </Specimen>
    </>
  );
}
