import { Icon } from '#client/components/icons/Icon.tsx';
import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { editElement, updateSelectedElements } from '#client/element/actions/elementEditActions.ts';
import { updateElement } from '#client/element/actions/elementUpdateActions.ts';
import { finishEditingElement } from '#client/element/editing/currentlyEditingActions.ts';
import { isCurrentlyEditing } from '#client/element/editing/currentlyEditingSelector.ts';
import { getSelectedElements } from '#client/element/selection/selectedElementsSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import type { ContentKey } from '#common/elements/elementModel.ts';
import { getContentField, getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { LINE_MARKER_STYLE, LINE_STYLE, LINE_WEIGHT } from '#common/lines/lineConstants.ts';
import { getLineLabel, getLineWeight, isLineLabelShown } from '#common/lines/linePropertyUtils.ts';
import { Tool } from '../../Tool.tsx';
import { ToolbarPopupTool } from '../../ToolbarPopupTool.tsx';
import { ToolbarTool } from '../../ToolbarTool.tsx';
import { ToolbarPopup } from '../../toolbarPopup/ToolbarPopup.tsx';
import './lineTools.scss';

const WEIGHT_OPTIONS = [
  { name: 'Thin', lineWeight: LINE_WEIGHT.S, icon: 'toolbar-line-weight-1-px' },
  { name: 'Medium', lineWeight: LINE_WEIGHT.M, icon: 'toolbar-line-weight-2-px' },
  { name: 'Thick', lineWeight: LINE_WEIGHT.L, icon: 'toolbar-line-weight-4-px' },
] as const;

/** Of several lines, the tools show the state of the first. */
const useFirstLine = () => useAppSelector((state) => getSelectedElements(state).first());

type Toggle = {
  className?: string;
  contentKey: ContentKey;
  on: string;
  off: string;
  icon: Parameters<typeof Icon>[0]['name'];
};

const createToggleTool = ({ className, contentKey, on, off, icon }: Toggle) =>
  function LineToggleTool({ item }: ToolViewProps) {
    const dispatch = useAppDispatch();
    const isActive = getContentField(useFirstLine(), contentKey) === on;
    const toggle = () => dispatch(updateSelectedElements({ changes: { [contentKey]: isActive ? off : on } }));

    return (
      <ToolbarTool
        className={className}
        name={item.name}
        tooltipText={item.tooltipText}
        isActive={isActive}
        onClick={toggle}
      >
        <Icon name={icon} />
      </ToolbarTool>
    );
  };

const ARROW = { on: LINE_MARKER_STYLE.ARROW, off: LINE_MARKER_STYLE.NONE };

export const StartArrowTool = createToggleTool({ ...ARROW, contentKey: 'startStyle', icon: 'toolbar-arrow-left' });
export const EndArrowTool = createToggleTool({ ...ARROW, contentKey: 'endStyle', icon: 'toolbar-arrow-right' });
export const LineStyleTool = createToggleTool({
  className: 'LineStyleTool',
  contentKey: 'lineStyle',
  on: LINE_STYLE.DASHED,
  off: LINE_STYLE.SOLID,
  icon: 'toolbar-line-style-dash',
});

export function LineLabelTool({ item }: ToolViewProps) {
  const dispatch = useAppDispatch();
  const line = useFirstLine();
  const id = getElementId(line) ?? '';
  const isActive = useAppSelector(isCurrentlyEditing) || isLineLabelShown(line);
  const setEnabled = (lineLabelEnabled: boolean) => dispatch(updateElement({ id, changes: { lineLabelEnabled } }));

  function switchOn() {
    if (getLineLabel(line)) setEnabled(true);
    dispatch(editElement({ id }));
  }

  function switchOff() {
    dispatch(finishEditingElement(id));
    // The editor saves as it goes, which would switch the label on again.
    setTimeout(() => setEnabled(false));
  }

  return (
    <ToolbarTool name={item.name} isActive={isActive} onClick={isActive ? switchOff : switchOn} preventFocusChange>
      <Icon name="toolbar-line-label" />
    </ToolbarTool>
  );
}

export function LineWeightTool({ item }: ToolViewProps) {
  const dispatch = useAppDispatch();
  const currentWeight = getLineWeight(useFirstLine());

  return (
    <ToolbarPopupTool toolName={PopupId.LINE_WEIGHT} name={item.name}>
      <ToolbarPopup
        popupId={PopupId.LINE_WEIGHT}
        buttonSelector=".LineweightTool .icon"
        className="LineWeightPopup LinePopup"
        contentClassName="line-weight-popup-content line-weight-content"
      >
        {WEIGHT_OPTIONS.map(({ name, lineWeight, icon }) => (
          <Tool
            key={name}
            name={name}
            isActive={lineWeight === currentWeight}
            onClick={() => dispatch(updateSelectedElements({ changes: { lineWeight } }))}
          >
            <Icon name={icon} />
          </Tool>
        ))}
      </ToolbarPopup>
    </ToolbarPopupTool>
  );
}
