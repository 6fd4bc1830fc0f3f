import { kebabCase } from 'es-toolkit';
import { useState } from 'react';
import {
  CELL_TYPE_DEFINITIONS,
  CELL_TYPE_NAMES,
  getDefaultTypeObject,
} from '#common/table/cellTypes/cellTypeDefinitions.ts';
import { cellTypeUpdateShouldHappen } from '#common/table/cellTypes/changeCellType.ts';
import { getSharedFormattingValues } from '#common/table/cellTypes/tableCellTypeUtils.ts';
import { getCellTypeName } from '#common/table/tableCellDataPropertyUtils.ts';
import type { CellDisplay } from '#common/table/tableCellFormattingUtils.ts';
import type { CellTypeName } from '#common/table/tableTypes.ts';
import { Button } from '../../../../../components/buttons/Button.tsx';
import { Icon } from '../../../../../components/icons/Icon.tsx';
import { PopupId } from '../../../../../components/popupPanel/popupConstants.ts';
import { FloatingPanel } from '../../../../../components/tooltips/FloatingPanel.tsx';
import { TooltipAlignment, TooltipPosition } from '../../../../../components/tooltips/tooltipConstants.ts';
import { setCellType, setCellTypeFormat } from '../../../../../element/table/tableOperations.ts';
import { useAppDispatch } from '../../../../../store/storeHooks.ts';
import { classNames } from '../../../../../utils/classNames.ts';
import { preventDefault } from '../../../../../utils/dom/domUtil.ts';
import type { ToolViewProps } from '../../../toolbarTypes.ts';
import { ToolbarPopupTool } from '../../ToolbarPopupTool.tsx';
import { ToolbarPopup } from '../../toolbarPopup/ToolbarPopup.tsx';
import { FormattingOptions } from './FormattingOptions.tsx';
import { getTableId, useSelectedCells } from './useSelectedCells.ts';
import './tableTools.scss';

type CellTypePopupProps = { id: string; cells: CellDisplay[]; activeType?: CellTypeName };

function CellTypePopup({ id, cells, activeType }: CellTypePopupProps) {
  const dispatch = useAppDispatch();
  // Among mixed cells only some may have taken the type; its options are shown all the same.
  const [lastClickedType, setLastClickedType] = useState<CellTypeName>();
  const optionsType = activeType ?? lastClickedType;
  const typedCells = cells.map(({ cell }) => cell).filter((cell) => getCellTypeName(cell) === optionsType);

  function choose(name: CellTypeName) {
    dispatch(setCellType(id, name));
    setLastClickedType(name);
  }

  return (
    <>
      {CELL_TYPE_NAMES.map((name) => {
        const { icon, displayName, formattingOptions } = CELL_TYPE_DEFINITIONS[name];
        const active = name === activeType;
        return (
          <Button
            key={name}
            className={classNames('CellTypeButton', kebabCase(name), { active })}
            aria-pressed={active}
            disabled={!cells.some((shown) => cellTypeUpdateShouldHappen(shown, name))}
            onMouseDown={preventDefault}
            onClickFn={() => choose(name)}
          >
            <Icon name={icon} />
            <span className="name">{displayName}</span>
            {active ? <Icon name="block-style-tick" /> : formattingOptions && <Icon name="chevron-right" />}
          </Button>
        );
      })}
      {optionsType && CELL_TYPE_DEFINITIONS[optionsType]?.formattingOptions && typedCells.length > 0 && (
        <FloatingPanel
          key={optionsType}
          className="CellTypeFormattingOptionsPopup light"
          selector={`.CellTypePopup .CellTypeButton.${kebabCase(optionsType)}`}
          position={TooltipPosition.RIGHT}
          alignment={TooltipAlignment.START}
          showArrow={false}
          pollPosition
        >
          <FormattingOptions
            type={{
              ...getDefaultTypeObject(optionsType),
              currency: undefined,
              ...getSharedFormattingValues(typedCells),
            }}
            onChange={(options) => dispatch(setCellTypeFormat(id, options))}
          />
        </FloatingPanel>
      )}
    </>
  );
}

export function CellTypeTool(props: ToolViewProps) {
  const id = getTableId(props);
  const cells = useSelectedCells(id);
  const { name } = getSharedFormattingValues(cells.map(({ cell }) => cell));
  const icon = (name && name !== 'AUTO' && CELL_TYPE_DEFINITIONS[name]?.icon) || 'toolbar-cell-type';

  return (
    <ToolbarPopupTool
      toolName="CellType"
      popupId={PopupId.CELL_TYPE}
      name={props.item.name}
      icon={<Icon name={icon} />}
      preventFocus
    >
      <ToolbarPopup popupId={PopupId.CELL_TYPE} buttonSelector=".CelltypeTool .icon" className="CellTypePopup">
        <CellTypePopup id={id} cells={cells} activeType={name} />
      </ToolbarPopup>
    </ToolbarPopupTool>
  );
}
