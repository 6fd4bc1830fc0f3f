import { type BoardTemplateEntry, TEMPLATE_TYPES } from '#common/api/templatesApi.ts';
import { Button } from '../../components/buttons/Button.tsx';
import { classNames } from '../../utils/classNames.ts';
import type { EMPTY_BOARD_TEMPLATE } from './boardTemplatePickerUtil.ts';

export type TemplateSelection = {
  /** Null while the board is to start empty. */
  selectedTemplateId: string | null;
  selectTemplate: (id: string | null) => void;
};

type TemplateButtonProps = TemplateSelection & {
  templateEntry: BoardTemplateEntry | typeof EMPTY_BOARD_TEMPLATE;
  isTopPick?: boolean;
};

export function TemplateButton({ templateEntry, isTopPick, selectedTemplateId, selectTemplate }: TemplateButtonProps) {
  const { id, type } = templateEntry;
  const selected = selectedTemplateId === id;
  const tag = type === TEMPLATE_TYPES.CUSTOM ? 'Custom' : isTopPick && 'Top pick';

  return (
    <Button
      className={classNames('TemplatePickerListingButton TemplateButton', type?.toLowerCase(), { selected })}
      aria-pressed={selected}
      onClick={() => selectTemplate(id)}
    >
      <span className="label">{templateEntry.displayName ?? ('title' in templateEntry && templateEntry.title)}</span>
      {tag && <span className="tag">{tag}</span>}
    </Button>
  );
}
