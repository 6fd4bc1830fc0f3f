import { Icon } from '#client/components/icons/Icon.tsx';
import { applyTextStyle } from '#client/element/table/tableOperations.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import {
  DRAFT_BACKGROUND_COLOR_PREFIX,
  DRAFT_TEXT_COLOR_PREFIX,
} from '#common/documentEditor/conversion/convertDraftMarks.ts';
import { hasInlineStyle } from '#common/table/tableCellTextUtils.ts';
import { ToolbarPopupTool } from '../../ToolbarPopupTool.tsx';
import { ToolbarTool } from '../../ToolbarTool.tsx';
import { ToolbarPopup } from '../../toolbarPopup/ToolbarPopup.tsx';
import { TextColorButton } from '../editorTools/textColor/TextColorButton.tsx';
import { HIGHLIGHT_CHOICES, TEXT_COLOR_CHOICES } from '../editorTools/textColor/textColorChoices.ts';
import { getTableId, useSelectedCells } from './useSelectedCells.ts';
import './tableTools.scss';

const MARKS = [
  { style: 'BOLD', name: 'Bold', icon: 'toolbar-bold' },
  { style: 'ITALIC', name: 'Italic', icon: 'toolbar-italic' },
  { style: 'STRIKETHROUGH', name: 'Strike', icon: 'toolbar-strikethrough' },
] as const;

const TEXT_COLORS = TEXT_COLOR_CHOICES.map(({ color, ...look }) => ({
  style: DRAFT_TEXT_COLOR_PREFIX + color,
  ...look,
}));

const HIGHLIGHTS = HIGHLIGHT_CHOICES.map(({ color, ...look }) => ({
  style: DRAFT_BACKGROUND_COLOR_PREFIX + color,
  ...look,
}));

/** Styles whole cells. A range of text inside an open cell has the editor's own tools. */
export function CellTextStyleTool(props: ToolViewProps) {
  const { uid, name } = props.item;
  const id = getTableId(props);
  const dispatch = useAppDispatch();
  const [{ cell }] = useSelectedCells(id);

  const has = ({ style }: { style: string }) => hasInlineStyle(cell, style);
  const apply = (style?: string) => () => dispatch(applyTextStyle(id, style));
  const renderColor = ({ style, ...button }: (typeof TEXT_COLORS)[number]) => (
    <TextColorButton key={style} {...button} active={has({ style })} onSelect={apply(style)} />
  );

  return (
    <ToolbarPopupTool
      id={uid}
      popupId={uid}
      toolName="style"
      name={name}
      icon={<Icon name="toolbar-text-color" />}
      preventFocus
    >
      <ToolbarPopup popupId={uid} buttonSelector={`#${uid} .icon`} className="CellToolsPopup">
        <div className="CellTools">
          <div className={`tool-grid toolbar-size-${props.gridSizeName}`}>
            {MARKS.map((mark) => (
              <ToolbarTool
                key={mark.style}
                className="RichTextTool"
                name={mark.name}
                isActive={has(mark)}
                preventFocusChange
                onClick={apply(mark.style)}
              >
                <Icon name={mark.icon} />
              </ToolbarTool>
            ))}
          </div>
          <div className="color-rows">
            <span className="row-name">Color</span>
            <TextColorButton
              label="Default color"
              className="text-default"
              active={![...TEXT_COLORS, ...HIGHLIGHTS].some(has)}
              onSelect={apply()}
            />
            {TEXT_COLORS.map(renderColor)}
            <span className="row-name">Highlight</span>
            {HIGHLIGHTS.map(renderColor)}
          </div>
        </div>
      </ToolbarPopup>
    </ToolbarPopupTool>
  );
}
