import { kebabCase } from 'es-toolkit';
import { useState } from 'react';
import { Button } from '#client/components/buttons/Button.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { setCellType, setCellTypeFormat } from '#client/element/table/tableOperations.ts';
import { getInputSettings } from '#client/element/table/tableSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { preventDefault } from '#client/utils/dom/domUtil.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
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
import { shallowEqual } from '#common/utils/equality.ts';
import { ToolbarPopupTool } from '../../ToolbarPopupTool.tsx';
import { ToolbarPopup } from '../../toolbarPopup/ToolbarPopup.tsx';
import { FormattingOptionsPopup } from './FormattingOptionsPopup.tsx';
import { getTableId, useSelectedCells } from './useSelectedCells.ts';
import './tableTools.scss';

type CellTypeButtonProps = {
  currentCellType: CellTypeName;
  isActive: boolean;
  disabled: boolean;
  onChoose: () => void;
};

function CellTypeButton({ currentCellType, isActive, disabled, onChoose }: CellTypeButtonProps) {
  const { icon, displayName, formattingOptions } = CELL_TYPE_DEFINITIONS[currentCellType];
  return (
    <Button
      className={classNames('CellTypeButton', kebabCase(currentCellType), { active: isActive, disabled })}
      aria-pressed={isActive}
      disabled={disabled}
      onMouseDown={preventDefault}
      onClickFn={onChoose}
    >
      <span className="CellTypeIcon">
        <Icon name={icon} />
      </span>
      <span className="name">{displayName}</span>
      {isActive ? <Icon name="block-style-tick" /> : formattingOptions && <Icon name="chevron-right" />}
    </Button>
  );
}

type CellTypePopupProps = { id: string; cells: CellDisplay[]; activeCellType?: CellTypeName };

function CellTypePopup({ id, cells, activeCellType }: CellTypePopupProps) {
  const dispatch = useAppDispatch();
  const settings = useAppSelector(getInputSettings, shallowEqual);
  // Among mixed cells only some may have taken the type; its options are shown all the same.
  const [lastClickedType, setLastClickedType] = useState<CellTypeName>();
  const optionsType = activeCellType ?? lastClickedType;
  const typedCells = cells.map(({ cell }) => cell).filter((cell) => getCellTypeName(cell) === optionsType);

  function choose(name: CellTypeName) {
    dispatch(setCellType(id, name));
    setLastClickedType(name);
  }

  const options = optionsType && CELL_TYPE_DEFINITIONS[optionsType]?.formattingOptions && typedCells.length > 0 && (
    <FormattingOptionsPopup
      key={`${optionsType} options`}
      type={{ ...getDefaultTypeObject(optionsType), currency: undefined, ...getSharedFormattingValues(typedCells) }}
      onChange={(changed) => dispatch(setCellTypeFormat(id, changed))}
    />
  );

  return CELL_TYPE_NAMES.map((name) => [
    <CellTypeButton
      key={name}
      currentCellType={name}
      isActive={name === activeCellType}
      disabled={!cells.some((shown) => cellTypeUpdateShouldHappen(shown, name, settings))}
      onChoose={() => choose(name)}
    />,
    name === optionsType && options,
  ]);
}

export function CellTypeTool(props: ToolViewProps) {
  const id = getTableId(props);
  const cells = useSelectedCells(id);
  const { name } = getSharedFormattingValues(cells.map(({ cell }) => cell));
  const icon = (name && CELL_TYPE_DEFINITIONS[name]?.icon) || 'toolbar-cell-type';

  return (
    <ToolbarPopupTool
      toolName="CellType"
      popupId={PopupId.CELL_TYPE}
      name={props.item.name}
      icon={<Icon name={icon} />}
      preventFocus
    >
      <ToolbarPopup popupId={PopupId.CELL_TYPE} buttonSelector=".CelltypeTool .icon" className="CellTypePopup">
        <CellTypePopup id={id} cells={cells} activeCellType={name} />
      </ToolbarPopup>
    </ToolbarPopupTool>
  );
}
