import type { Editor } from '@tiptap/core';
import { type RefObject, useState } from 'react';
import { FloatingPanel } from '#client/components/tooltips/FloatingPanel.tsx';
import { TooltipAlignment, TooltipPosition } from '#client/components/tooltips/tooltipConstants.ts';
import { preventDefault } from '#client/utils/dom/domUtil.ts';
import { FORMULA_FUNCTIONS } from '#common/table/formula/formulaFunctions.ts';
import { getFunctionSuggestions, suggestedNames } from '#common/table/formula/formulaTyping.ts';
import { ARROW_STEPS } from '../controls/gridNavigation.ts';
import { replaceCellText } from './cellEditorExtensions.ts';
import type { CellDraft } from './useCellEditor.ts';

function findSuggestions({ text, start, end }: CellDraft, listsAll?: boolean) {
  if (listsAll && text === '=') return { start: 1, names: suggestedNames };
  return start === end ? getFunctionSuggestions(text, start) : undefined;
}

export function useFunctionSuggestions(
  editorRef: RefObject<Editor | undefined>,
  draft?: CellDraft,
  listsAll?: boolean,
) {
  // The choice in the list, or its dismissal, holds until the text changes.
  const [handled, setHandled] = useState<{ text?: string; index: number; isDismissed?: boolean }>();
  const { index = 0, isDismissed } = (handled?.text === draft?.text && handled) || {};
  const found = draft && !isDismissed ? findSuggestions(draft, listsAll) : undefined;
  const names = found?.names ?? [];

  function choose(name: string) {
    if (editorRef.current && found && draft) replaceCellText(editorRef.current, found.start, draft.end, `${name}(`);
  }

  /** Answers whether the key was the list's. */
  function handleKey({ key }: KeyboardEvent) {
    const step = ARROW_STEPS[key]?.row;
    if (names.length === 0) return false;
    if (step) setHandled({ text: draft?.text, index: (index + step + names.length) % names.length });
    else if (key === 'Escape') setHandled({ text: draft?.text, index, isDismissed: true });
    else if (key === 'Enter' || key === 'Tab') choose(names[index] ?? names[0]);
    else return false;
    return true;
  }

  return { names, activeName: names[index], choose, handleKey };
}

const reveal = (node: HTMLElement | null) => void node?.scrollIntoView?.({ block: 'nearest' });

export const FormulaDropdown = ({ names, activeName, choose }: ReturnType<typeof useFunctionSuggestions>) =>
  names.length > 0 && (
    <FloatingPanel
      className="FormulaDropdown light no-padding"
      selector=".CellEditor"
      position={TooltipPosition.BOTTOM}
      alignment={TooltipAlignment.START}
      distance={4}
      showArrow={false}
      pollPosition
      onMouseDown={preventDefault}
    >
      <div role="listbox" aria-label="Functions">
        {names.map((name) => (
          <button
            key={name}
            ref={name === activeName ? reveal : undefined}
            type="button"
            role="option"
            tabIndex={-1}
            aria-selected={name === activeName}
            onClick={() => choose(name)}
          >
            {name}
            <span className="parameters">({FORMULA_FUNCTIONS.get(name)?.parameters})</span>
          </button>
        ))}
      </div>
    </FloatingPanel>
  );
