import { type MouseEvent, memo, useMemo } from 'react';
import {
  getRawTextFromCellContentString,
  isCellValueInDraftFormat,
} from '#common/table/tableCellContentStringUtils.ts';
import { getCellDocument } from '#common/table/tableCellTextUtils.ts';
import type { CellCoords, CellTextAlignment, TableCell } from '#common/table/tableTypes.ts';
import { findWebAndMailAddresses } from '#common/validation/webAddresses.ts';
import { StaticText } from '../../components/documentEditor/static/StaticText.tsx';
import { Checkbox } from '../../components/form/fields/Checkbox.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { TooltipSource } from '../../components/tooltips/TooltipSource.tsx';
import { openLink } from '../../routing/navigationActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { hasCommandModifier } from '../../utils/keyboard/keyboardUtility.ts';
import { getKerningClass } from '../../utils/longWords.ts';
import { getCellLook } from './tableCellColors.ts';

/** Plain values, so that an edit redraws only the cells that it changes. */
type TableCellViewProps = CellCoords & {
  cell: TableCell;
  text: string;
  alignment: CellTextAlignment;
  isNumber: boolean;
  /** The error of a formula that failed. */
  error?: string;
  /** Given for a checkbox. */
  isChecked?: boolean;
  onToggle?: (coords: CellCoords) => void;
  filterQuery?: string;
};

function RichCellText({ cell, text, filterQuery }: TableCellViewProps) {
  const dispatch = useAppDispatch();
  const content = useMemo(
    () => getCellDocument(cell, text === getRawTextFromCellContentString(cell.value) ? undefined : text),
    [cell, text],
  );

  function followLink(event: MouseEvent) {
    const link = event.target instanceof Element && event.target.closest<HTMLAnchorElement>('a[href]');
    if (!link) return;
    event.preventDefault();
    event.stopPropagation();
    dispatch(openLink(link.href, { newTab: hasCommandModifier(event) }));
  }

  return (
    // biome-ignore lint/a11y: the click is that of a link, which the keyboard reaches
    <div className="TiptapEditorContainer" onClick={followLink}>
      <StaticText content={content} query={filterQuery} />
    </div>
  );
}

const ERROR_MARK = <Icon name="error-alert-round" />;

const CellFormulaErrorRenderer = ({ error, text }: TableCellViewProps) => (
  <TooltipSource
    enabled
    triggerOnMouseEnter
    pollPosition
    className="cell-formula-error-tooltip-source"
    tooltipText={
      error && (
        <span className="tooltip-cell-formula-error-content">
          {ERROR_MARK}
          {error}
        </span>
      )
    }
    delay={200}
    distance={10}
  >
    <span className="CellFormulaErrorRenderer" role="img" aria-label={error ?? text}>
      {ERROR_MARK}
    </span>
  </TooltipSource>
);

function CellCheckboxRenderer({ row, col, isChecked, onToggle }: TableCellViewProps) {
  function handleClick(event: MouseEvent) {
    event.stopPropagation();
    if (!event.shiftKey && !hasCommandModifier(event)) onToggle?.({ row, col });
  }
  return (
    <Checkbox
      className="CellCheckboxRenderer"
      role="checkbox"
      checked={isChecked}
      aria-checked={isChecked}
      aria-disabled={!onToggle}
      onClick={onToggle && handleClick}
    />
  );
}

function CellContent(props: TableCellViewProps) {
  const { cell, text, filterQuery } = props;
  if (props.error) return <CellFormulaErrorRenderer {...props} />;
  if (props.isChecked !== undefined) return <CellCheckboxRenderer {...props} />;
  if (!text) return null;

  const isRich = filterQuery || cell.textStyle?.length || isCellValueInDraftFormat(cell.value);
  return isRich || (!props.isNumber && findWebAndMailAddresses(text).length > 0) ? <RichCellText {...props} /> : text;
}

/** Checkboxes, links and error marks lie above the surface that selects cells. What they leave of the mouse is its. */
function passToSurface(event: MouseEvent) {
  const table = event.currentTarget.closest('.Table');
  const surface = table?.querySelector('.GridSurface');
  // Until the table is edited, a press is the element's, so that it can be dragged.
  if (!surface || (event.type !== 'click' && !table?.matches('.editing'))) return;
  event.stopPropagation();
  event.preventDefault();
  surface.dispatchEvent(new window.MouseEvent(event.type, event.nativeEvent));
}

const SURFACE_EVENTS = {
  onMouseDown: passToSurface,
  onClick: passToSurface,
  onDoubleClick: passToSurface,
  onContextMenu: passToSurface,
};

export const TableCellView = memo(function TableCellView(props: TableCellViewProps) {
  const { className, style } = getCellLook(props.cell, props.alignment);
  return (
    // biome-ignore lint/a11y/useSemanticElements: the table is a CSS grid, into which its controls are placed too
    <div
      role="cell"
      className={classNames('TableCell QuorvineCellRendererComponent', className, getKerningClass(props.text), {
        'button-cell-renderer': props.isChecked !== undefined,
      })}
      style={style}
      data-number={props.isNumber || undefined}
      {...SURFACE_EVENTS}
    >
      <CellContent {...props} />
    </div>
  );
});
