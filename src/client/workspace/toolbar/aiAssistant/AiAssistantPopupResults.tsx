import { kebabCase, pascalCase } from 'es-toolkit';
import { TransitionGroup } from '#client/components/animations/TransitionGroup.tsx';
import { DraggableElementCreationTool } from '#client/element/dnd/DraggableElementCreationTool.tsx';
import { DragHint } from '#client/element/dnd/DragHint.tsx';
import { ElementPresentational } from '#client/element/ElementPresentational.tsx';
import { createNewTaskList } from '#client/element/taskList/taskCreationActions.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { GRID } from '#client/utils/grid/gridConstants.ts';
import { getGridSize } from '#client/utils/grid/gridSizeSelector.ts';
import type { AiDebugInfo } from '#common/api/aiApi.ts';
import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { toElementRecord } from '#common/elements/elementRecord.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { IN_LIST_MODE } from '#common/inList/listTypes.ts';
import {
  AI_TRANSITION_GROUP_DURATION,
  AiToolMode,
  type AiToolState,
  getCurrentConversation,
  type LocalConversationState,
} from './aiToolStore.ts';
import { type AiResult, AiResultType, type IdeaResult } from './aiToolUtils.ts';

const creationSource = ElementCreationSource.AI_ASSISTANT;

/** A finger that moves at once scrolls the list. */
const TOUCH_OPTIONS = { delayTouchStart: 300 };

function ResultElement({ result, currentBoardId }: { result: IdeaResult; currentBoardId: string }) {
  const { uuid: id, elementType, content } = result;
  const dispatch = useAppDispatch();
  const gridSize = useAppSelector(getGridSize);
  const isTask = elementType === ElementType.TASK_LIST_TYPE;
  const shownType = isTask ? ElementType.TASK_TYPE : elementType;
  const element = toElementRecord({ id, elementType: shownType, content });

  function createTask({ location }: { location: ElementLocation }) {
    dispatch(createNewTaskList({ location, edit: false, creationSource, taskContent: content }));
  }

  return (
    <DraggableElementCreationTool
      {...{ currentBoardId, creationSource }}
      elementType={shownType}
      className={`AiAssistantPopupResultElement ${kebabCase(elementType)}`}
      getDefaultContent={() => ({ ...content })}
      customOnDrop={isTask ? createTask : undefined}
      touchOptions={TOUCH_OPTIONS}
      isHeldWhereGrabbed
    >
      <DragHint position="top">
        {/* Ideas are as large at every grid size. */}
        <div style={{ zoom: GRID.LARGE.size / gridSize }}>
          <ElementPresentational
            {...{ element, currentBoardId, gridSize }}
            elementId={id}
            inList={IN_LIST_MODE.IN_LIST_UNSORTED_NOTES}
          />
        </div>
      </DragHint>
    </DraggableElementCreationTool>
  );
}

const AiAssistantPopupResultDebugInfo = ({ prompt, completionContent, usage }: AiDebugInfo) => (
  <details className="history AiAssistantPopupResultDebugInfo">
    <summary>Debug info</summary>
    <h3>Prompt</h3>
    <pre>{JSON.stringify(prompt, null, 2)}</pre>
    <h3>Completion</h3>
    <pre>{completionContent}</pre>
    <h3>Token usage</h3>
    <pre>{`Model: ${usage.model}\nPrompt: ${usage.prompts}\nCompletion: ${usage.completions}`}</pre>
  </details>
);

/** The newest prompt goes to the top as its answer grows below it. */
const scrollToStart = (node: HTMLElement | null) => void node?.closest('ul')?.scrollTo({ top: node.offsetTop });

function Result({ result, currentBoardId }: { result: AiResult; currentBoardId: string }) {
  if ('content' in result) return <ResultElement {...{ result, currentBoardId }} />;
  if ('debugInfo' in result) return <AiAssistantPopupResultDebugInfo {...result.debugInfo} />;
  const historyClass = `AiAssistantPopupResultHistory AiAssistantPopupResult${pascalCase(result.elementType)}`;
  return <div className={`history ${kebabCase(result.elementType)} ${historyClass}`}>{result.text}</div>;
}

type ResultsContentProps = { conversation: LocalConversationState; currentBoardId: string; className?: string };

function AiAssistantPopupResultsContent({ conversation, currentBoardId, className }: ResultsContentProps) {
  const { results, error, stream } = conversation;
  const lastPrompt = results.findLast(({ elementType }) => elementType === AiResultType.PROMPT_HISTORY);
  const followAnswer = (node: HTMLElement | null) => {
    if (stream) scrollToStart(node);
  };

  return (
    <ul className={classNames('AiAssistantPopupResults', className)}>
      <TransitionGroup name="keep-around" timeout={1} leaveTimeout={AI_TRANSITION_GROUP_DURATION}>
        {results.map((result) => (
          <li key={result.uuid} ref={result === lastPrompt ? followAnswer : undefined}>
            <Result {...{ result, currentBoardId }} />
          </li>
        ))}
        {error && (
          <li key="error" ref={scrollToStart}>
            <div className="error-message" role="alert">
              {error}
            </div>
          </li>
        )}
      </TransitionGroup>
    </ul>
  );
}

/** Each conversation has a list of its own, so that another one's takes its place as a whole. */
export function AiAssistantPopupResults({ state, currentBoardId }: { state: AiToolState; currentBoardId: string }) {
  const conversation = getCurrentConversation(state);
  const isEmpty = conversation.results.length === 0 && !conversation.error;

  return (
    <div className="results-section">
      <TransitionGroup name={`fade-${state.transitionDirection}`} timeout={AI_TRANSITION_GROUP_DURATION}>
        {!isEmpty && state.mode === AiToolMode.PROMPTS && (
          <AiAssistantPopupResultsContent key={conversation._id} {...{ conversation, currentBoardId }} />
        )}
      </TransitionGroup>
    </div>
  );
}
