import { useMemo } from 'react';
import { StaticText } from '#client/components/documentEditor/static/StaticText.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { platformSingleton } from '#client/platform/platformSingleton.ts';
import { toTiptapContent } from '#common/documentEditor/conversion/toTiptapContent.ts';
import { doesEditorJsonHaveText } from '#common/documentEditor/richContentQueries.ts';

/** More blocks than fit into the preview. */
const PREVIEW_BLOCK_COUNT = 12;

function getBeginning(textContent: unknown) {
  const text = toTiptapContent(textContent);
  return { ...text, content: text.content.slice(0, PREVIEW_BLOCK_COUNT) };
}

const EmptyDocumentPreview = () => (
  <div className="EmptyDocumentPreview">
    <Icon name="content-empty" />
    <span className="preview-text">
      {platformSingleton.features.supportsMouse ? 'Double click to start typing' : 'Double tap to start typing'}
    </span>
  </div>
);

export function DocumentDetailViewEditor({ textContent, query }: { textContent: unknown; query?: string }) {
  const content = useMemo(() => doesEditorJsonHaveText(textContent) && getBeginning(textContent), [textContent]);
  if (!content) return <EmptyDocumentPreview />;

  return (
    <div
      className="DocumentDetailViewEditor DocumentDetailViewTiptapEditor DocumentDetailViewTiptapEditorContainer TiptapEditorContainer"
      dir="auto"
      inert
    >
      <StaticText content={content} query={query} />
    </div>
  );
}
