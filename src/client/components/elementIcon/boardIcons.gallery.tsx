import { useEffect, useState } from 'react';
import { ICON_VIEW_COLORS } from '#common/colors/colorConstants.ts';
import { ICON_SEARCH_COUNT } from '#common/icons/iconConstants.ts';
import type { BoardIcon } from '#common/icons/iconTypes.ts';
import { BoardIconView } from '../../element/board/boardIcon/BoardIconView.tsx';
import { Specimen } from '../../gallery/Specimen.tsx';
import { FormInput } from '../form/fields/FormInput.tsx';
import { searchForIcon } from './elementIconService.ts';
import { getAcronyms, makeStringIconDef } from './elementIconUtils.ts';

const COLOR_NAMES = Object.keys(ICON_VIEW_COLORS);

function SearchResults() {
  const [search, setSearch] = useState('');
  const [icons, setIcons] = useState<BoardIcon[]>([]);
  useEffect(() => void searchForIcon(search, ICON_SEARCH_COUNT).then(({ data }) => setIcons(data.icons)), [search]);

  return (
    <Specimen label="Pictures from the service" wide>
      <div>
        <FormInput
          name="icon"
          placeholder="Search icons..."
          aria-label="Search icons"
          onChange={(event) => setSearch(event.target.value)}
        />
      </div>
      {icons.map((icon, index) => (
        <BoardIconView key={icon.id} icon={icon} color={COLOR_NAMES[index % COLOR_NAMES.length]} />
      ))}
    </Specimen>
  );
}

export const BoardIcons = () => (
  <>
    <Specimen label="Letters, second colour, selected, searching, none" wide>
      {getAcronyms('Womb')
        .slice(0, 4)
        .map((letters) => (
          <BoardIconView key={letters} icon={makeStringIconDef(letters)} />
        ))}
      <BoardIconView icon={makeStringIconDef('q')} color="#ffe9d6" secondaryColor="#b3400c" />
      <BoardIconView icon={makeStringIconDef('q')} isSelected />
      <BoardIconView icon={{ fetching: true }} />
      <BoardIconView icon={null} />
    </Specimen>
    <SearchResults />
  </>
);
