import { type RefObject, type SubmitEvent, useRef } from 'react';
import { SearchClearButton } from '#client/components/form/SearchClearButton.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { preventDefault } from '#client/utils/dom/domUtil.ts';
import './SheetSearchBar.scss';

type SheetSearchBarProps = {
  searchFilter: string;
  setSearchFilter: (text: string) => void;
  searchPlaceholder?: string;
  enterKeyHint?: 'done' | 'search';
  onSubmit?: () => void;
  inputRef?: RefObject<HTMLInputElement | null>;
};

export function SheetSearchBar({ searchFilter, setSearchFilter, searchPlaceholder, ...props }: SheetSearchBarProps) {
  const ownInputRef = useRef<HTMLInputElement>(null);
  const inputRef = props.inputRef ?? ownInputRef;
  const hasText = searchFilter !== '';

  function handleSubmit(event: SubmitEvent) {
    event.preventDefault();
    // Puts the on-screen keyboard away.
    inputRef.current?.blur();
    props.onSubmit?.();
  }

  return (
    <search className="SheetSearchBar">
      <form onSubmit={handleSubmit}>
        <Icon name="search-magnifying-glass" />
        <input
          ref={inputRef}
          name="search"
          aria-label={searchPlaceholder || 'Search'}
          placeholder={searchPlaceholder}
          enterKeyHint={props.enterKeyHint}
          autoComplete="off"
          maxLength={200}
          value={searchFilter}
          onChange={(event) => setSearchFilter(event.target.value)}
        />
        <SearchClearButton
          show={hasText}
          canClear={hasText}
          onMouseDown={preventDefault}
          onClick={() => setSearchFilter('')}
        />
      </form>
      <div className="search-bar-fade" />
    </search>
  );
}
