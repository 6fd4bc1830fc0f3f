import { type RefObject, useEffect, useRef } from 'react';
import { preventDefault } from '#client/utils/dom/domUtil.ts';
import { SearchClearButton } from '../../form/SearchClearButton.tsx';
import './SearchFormInput.scss';

type SearchFormInputProps = {
  id: string;
  fieldRef: RefObject<HTMLInputElement | null>;
  text: string;
  onChange: (text: string) => void;
  /** The ids of the list that the field's keys walk through, and of the row that they have reached. */
  listId?: string;
  focusedRowId?: string;
};

const FILTER = /((?:t|type|elementType|c|color|colour|creator|before|after):[^ ]+)/i;

/** The query's words once more, behind those of the field: only the ground of the filters shows. */
const FilterMarks = ({ ref, text }: { ref: RefObject<HTMLDivElement | null>; text: string }) => (
  <div ref={ref} className="filter-marks" aria-hidden>
    {text.split(FILTER).map((part, index) =>
      index % 2 === 1 ? (
        <span key={index} className="FilterTagComponent">
          {part}
        </span>
      ) : (
        part
      ),
    )}
  </div>
);

/** Appears with its text selected, so that typing replaces the last query. */
export function SearchFormInput({ id, fieldRef, text, onChange, listId, focusedRowId }: SearchFormInputProps) {
  const marksRef = useRef<HTMLDivElement>(null);
  const followScroll = () => marksRef.current?.scrollTo({ left: fieldRef.current?.scrollLeft });

  useEffect(() => {
    fieldRef.current?.focus();
    fieldRef.current?.select();
  }, [fieldRef]);

  return (
    <div className="SearchFormInput">
      <FilterMarks ref={marksRef} text={text} />
      <input
        ref={fieldRef}
        className="SearchInput SearchFormEditor"
        id={id}
        aria-label="Search your boards"
        aria-controls={listId}
        aria-activedescendant={focusedRowId}
        placeholder="Search your boards"
        autoComplete="off"
        maxLength={200}
        value={text}
        onChange={(event) => onChange(event.target.value)}
        onScroll={followScroll}
      />
      <SearchClearButton show canClear={!!text} onMouseDown={preventDefault} onClick={() => onChange('')} />
    </div>
  );
}
