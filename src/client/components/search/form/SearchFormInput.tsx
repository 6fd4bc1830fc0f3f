import { type RefObject, useEffect } from 'react';
import { preventDefault } from '../../../utils/dom/domUtil.ts';
import { SearchClearButton } from '../../form/SearchClearButton.tsx';
import './SearchFormInput.scss';

type SearchFormInputProps = {
  id: string;
  fieldRef: RefObject<HTMLInputElement | null>;
  text: string;
  onChange: (text: string) => void;
};

/** Appears with its text selected, so that typing replaces the last query. */
export function SearchFormInput({ id, fieldRef, text, onChange }: SearchFormInputProps) {
  useEffect(() => {
    fieldRef.current?.focus();
    fieldRef.current?.select();
  }, [fieldRef]);

  return (
    <div className="SearchFormInput">
      <input
        ref={fieldRef}
        id={id}
        aria-label="Search your boards"
        placeholder="Search your boards"
        autoComplete="off"
        maxLength={200}
        value={text}
        onChange={(event) => onChange(event.target.value)}
      />
      <SearchClearButton show canClear={!!text} onMouseDown={preventDefault} onClick={() => onChange('')} />
    </div>
  );
}
