import type { CSSProperties, KeyboardEvent, MouseEvent, ReactNode } from 'react';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { getIsTaskComplete } from '#common/tasks/taskContent.ts';
import { ElementText } from '../../components/documentEditor/ElementText.tsx';
import type { SaveContent } from '../../components/documentEditor/elementTextTypes.ts';
import { Checkbox } from '../../components/form/fields/Checkbox.tsx';
import { classNames } from '../../utils/classNames.ts';
import { keepToItself } from '../../utils/react/controlEvents.ts';
import { getShownReactions, LoadableElementReactions } from '../reactions/loadableReactionViews.ts';
import { lazyTaskEditor } from './editor/lazyTaskEditor.ts';
import { TaskIdContext } from './editor/taskIdContext.ts';
import { TaskPillsPanel } from './pills/TaskPillsPanel.tsx';
import './Task.scss';

type TaskHandlers = {
  onClick: (event: MouseEvent) => void;
  onMouseDown: () => void;
  onCheckboxClick: () => void;
  saveContent: SaveContent;
  saveTypedLines: (typed: string) => void;
};

type TaskProps = {
  elementId: string;
  /** What the board finds the to-do by. A copy, such as one that follows a drag, has none. */
  domId?: string;
  element: ImQVElement;
  depth: number;
  /** The handlers of an editable to-do. Without them it is read-only. */
  handlers?: TaskHandlers;
  isEditingText?: boolean;
  filterQuery?: string;
  /** Whether the to-do moves along with another that is being dragged. */
  isCarried?: boolean;
  canReact?: boolean;
  /** The buttons in the row's margins. */
  children?: ReactNode;
};

function TaskCheckbox({ element, onCheckboxClick }: { element: ImQVElement; onCheckboxClick?: () => void }) {
  const checked = getIsTaskComplete(element);

  function toggle(event: MouseEvent | KeyboardEvent) {
    keepToItself(event);
    onCheckboxClick?.();
  }

  const events = onCheckboxClick && {
    tabIndex: 0,
    onMouseDown: keepToItself,
    onClick: toggle,
    onKeyDown: (event: KeyboardEvent) => (event.key === ' ' || event.key === 'Enter') && toggle(event),
  };
  const label = getEditorJsonText(getTextContent(element)) || 'To-do';
  return (
    <Checkbox
      role="checkbox"
      aria-label={label}
      aria-checked={checked}
      aria-disabled={!onCheckboxClick}
      checked={checked}
      {...events}
    />
  );
}

const saveNothing = () => {};

export function Task({
  elementId,
  domId,
  element,
  depth,
  handlers,
  isEditingText = false,
  filterQuery,
  isCarried,
  canReact = false,
  children,
}: TaskProps) {
  const reactions = getShownReactions(element);

  return (
    // biome-ignore lint/a11y: the keyboard starts editing through the board's shortcuts
    <div
      id={domId}
      className={classNames('Task TaskDepthIndent', {
        complete: getIsTaskComplete(element),
        editing: isEditingText,
        carried: isCarried,
      })}
      style={{ '--task-depth': depth } as CSSProperties}
      dir="auto"
      onMouseDown={handlers?.onMouseDown}
      onClick={handlers?.onClick}
    >
      <TaskCheckbox element={element} onCheckboxClick={handlers?.onCheckboxClick} />
      <div className="task-content">
        <TaskIdContext value={elementId}>
          <ElementText
            className="TaskTiptapEditor"
            containerClassName="TaskTiptapEditorContainer"
            kind="task"
            place={{ elementId, field: 'textContent' }}
            placeholder="Add a task..."
            textContent={getTextContent(element)}
            searchQuery={filterQuery}
            isEditable={!!handlers}
            isEditing={isEditingText}
            // A to-do never counts as selected: in a list that is selected as a whole, each would keep an editor.
            isSingleSelected={false}
            saveContent={handlers?.saveContent ?? saveNothing}
            saveTypedLines={handlers?.saveTypedLines}
            lazyEditor={lazyTaskEditor}
          />
        </TaskIdContext>
        <TaskPillsPanel elementId={elementId} element={element} isEditable={!!handlers}>
          {reactions && (
            <LoadableElementReactions
              elementId={elementId}
              reactions={reactions}
              canReact={canReact}
              pillClassName="TaskReactionPill task-reaction-pill-container"
              addButtonClassName="TaskAddReactionButton"
            />
          )}
        </TaskPillsPanel>
      </div>
      {children}
    </div>
  );
}
