import { type ComponentType, type FormEvent, type ReactNode, type Ref, useState } from 'react';
import { platformSingleton } from '#client/platform/platformSingleton.ts';
import { classNames } from '#client/utils/classNames.ts';
import { AnchorButton } from '../../buttons/AnchorButton.tsx';
import './popupLayouts.scss';

type Mode = { slug: string; title: string; disabled?: boolean };
type ModeChoice = { popupMode?: string | null; setMode: (choice: { mode: string }) => void };
export type PopupModeButtonProps = ModeChoice & { mode: Mode };

type SearchProps = {
  searchPlaceholder?: string;
  searchRef?: Ref<HTMLInputElement>;
  clearSearchOnSubmit?: boolean;
  handleSearchChange?: (text: string) => void;
  submitSearch?: (text: string) => void;
};

type PopupModeMenuProps = ModeChoice &
  SearchProps & {
    modeList: readonly (Mode & { Component?: ComponentType<PopupModeButtonProps> })[];
    tools?: ReactNode;
    showSearch?: boolean;
  };

export const PopupModeMenuButton = ({ mode: { slug, title, disabled }, popupMode, setMode }: PopupModeButtonProps) => (
  <AnchorButton
    className={classNames('PopupModeMenuButton', { active: slug === popupMode, disabled })}
    aria-current={slug === popupMode}
    disabled={disabled}
    onClickFn={() => setMode({ mode: slug })}
  >
    <span className="title">{title}</span>
  </AnchorButton>
);

/** On a touch screen the keyboard would cover the popup. */
function focusSearch(input: HTMLInputElement | null) {
  if (!input || platformSingleton.features.isTouch) return;
  // The popup is hidden until it has found its place.
  requestAnimationFrame(() => input.focus({ preventScroll: true }));
}

function PopupModeMenuSearch({
  searchPlaceholder,
  searchRef = focusSearch,
  clearSearchOnSubmit,
  handleSearchChange,
  submitSearch,
}: SearchProps) {
  const [text, setText] = useState('');

  function handleChange(newText: string) {
    setText(newText);
    handleSearchChange?.(newText);
  }

  function handleSubmit(event: FormEvent) {
    event.preventDefault();
    submitSearch?.(text);
    if (clearSearchOnSubmit) setText('');
  }

  return (
    <form className="PopupModeMenuSearch" onSubmit={handleSubmit}>
      <input
        ref={searchRef}
        aria-label={searchPlaceholder ?? 'Search'}
        placeholder={searchPlaceholder}
        value={text}
        onChange={(event) => handleChange(event.target.value)}
      />
    </form>
  );
}

export const PopupModeMenu = (props: PopupModeMenuProps) => (
  <div className="PopupModeMenu">
    <ul>
      {props.modeList.map(({ Component = PopupModeMenuButton, ...mode }) => (
        <li key={mode.slug}>
          <Component {...props} mode={mode} />
        </li>
      ))}
    </ul>
    <div className="tools">
      {props.tools}
      {props.showSearch && <PopupModeMenuSearch {...props} />}
    </div>
  </div>
);
