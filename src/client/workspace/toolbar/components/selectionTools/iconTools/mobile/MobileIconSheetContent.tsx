import type { List } from 'immutable';
import { useState } from 'react';
import { popupSelector } from '#client/components/popupPanel/popupOpenSelector.ts';
import { useSheetContext } from '#client/mobile/structural/sheet/SheetContext.ts';
import { SheetSearchBar } from '#client/mobile/structural/sheet/searchBar/SheetSearchBar.tsx';
import { SheetContent } from '#client/mobile/structural/sheet/sheetParts.tsx';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { IconList } from '../popup/IconList.tsx';
import { getIconList, getIconModes, getIconQuery, toIconQuery } from '../popup/iconListUtils.ts';
import { setIconPopupMode } from '../popup/iconsPopupActions.ts';
import { useIconSearch } from '../popup/useIconSearch.ts';
import './MobileIconSheetContent.scss';

type Selection = { selectedElements: List<ImQVElement> };

const getIconsPopupState = popupSelector('icons');

function IconSection({ slug, title, selectedElements }: Selection & { slug: string; title: string }) {
  const state = useAppSelector(getIconsPopupState);
  const element = selectedElements.first();
  const query = getIconQuery(slug, element);
  useIconSearch(query);

  return (
    <section className="IconSection">
      <h3>{title}</h3>
      <IconList iconList={getIconList(state, slug, element)} popupQuery={query} selectedElements={selectedElements} />
    </section>
  );
}

/** The sheet shows all modes at once, the latest search on top. */
export function MobileIconSheetContent({ selectedElements }: Selection) {
  const dispatch = useAppDispatch();
  const { sheetContentRef } = useSheetContext();
  const state = useAppSelector(getIconsPopupState);
  const [text, setText] = useState('');
  const element = selectedElements.first();

  function search() {
    const mode = toIconQuery(text);
    if (!mode) return;
    dispatch(setIconPopupMode({ mode, id: getElementId(element) }));
    requestAnimationFrame(() => sheetContentRef.current?.scrollTo({ top: 0, behavior: 'smooth' }));
  }

  return (
    <>
      <SheetSearchBar
        searchFilter={text}
        setSearchFilter={setText}
        searchPlaceholder="Search icons..."
        enterKeyHint="search"
        onSubmit={search}
      />
      <SheetContent>
        {getIconModes(state, element).map(({ slug, title }) => (
          <IconSection key={slug} {...{ slug, title, selectedElements }} />
        ))}
      </SheetContent>
    </>
  );
}
