import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { ElementText, type ElementTextProps } from '../../components/documentEditor/ElementText.tsx';
import { createLazyEditor } from '../../components/documentEditor/lazyEditor.ts';
import { classNames } from '../../utils/classNames.ts';
import { TitleLeaveContext, type TitleLeaveKey } from './titleLeaveContext.ts';

export const lazyTitleEditor = createLazyEditor(async () => (await import('./TitleLiveEditor.tsx')).TitleLiveEditor);

type TitleTiptapEditorProps = Omit<
  ElementTextProps,
  'textContent' | 'saveContent' | 'className' | 'lazyEditor' | 'place'
> & {
  elementId?: string;
  className?: string;
  title?: string | null;
  onUpdateTitle: (title: string, transactionId?: number) => void;
  /** Called when a key leaves the title, which is saved by then. */
  onLeave?: (key: TitleLeaveKey) => void;
};

/** A title is stored as plain text; the editor is only the means of changing it. */
export const TitleTiptapEditor = ({
  className,
  elementId,
  title,
  onUpdateTitle,
  onLeave,
  ...props
}: TitleTiptapEditorProps) => (
  <TitleLeaveContext value={onLeave}>
    <ElementText
      {...props}
      className={classNames('TitleEditor TitleTiptapEditor', className)}
      kind="title"
      place={elementId ? { elementId, field: 'title' } : undefined}
      textContent={title ?? ''}
      saveContent={(content, transactionId) => onUpdateTitle(getEditorJsonText(content), transactionId)}
      lazyEditor={lazyTitleEditor}
    />
  </TitleLeaveContext>
);
