import { capitalize } from 'es-toolkit';
import { Button } from '#client/components/buttons/Button.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import type { IconName } from '#client/components/icons/iconSets.ts';
import { closePopup } from '#client/components/popupPanel/popupActions.ts';
import { getPopupIdTriggerClass, PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { TooltipSource } from '#client/components/tooltips/TooltipSource.tsx';
import { TooltipPosition } from '#client/components/tooltips/tooltipConstants.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import { ToolbarPopupTool } from '../../ToolbarPopupTool.tsx';
import { ToolbarPopup } from '../../toolbarPopup/ToolbarPopup.tsx';
import { arrangeSelectedElements, getArrangeableSelection } from './arrangementActions.ts';
import type { Arrangement } from './arrangementConstants.ts';
import { getLeastCount } from './arrangementUtils.ts';
import './arrangementTools.scss';

type Choice = { arrangement: Arrangement; label: string; icon: IconName; shortcut: string[] };

const TOOLTIP_DELAY = 700;

const ALIGNMENTS: Choice[] = [
  { arrangement: 'LEFT', label: 'Align left', icon: 'align-left', shortcut: ['alt', 'A'] },
  { arrangement: 'CENTER_HORIZ', label: 'Center horizontally', icon: 'align-center-horiz', shortcut: ['alt', 'H'] },
  { arrangement: 'RIGHT', label: 'Align right', icon: 'align-right', shortcut: ['alt', 'D'] },
  { arrangement: 'TOP', label: 'Align top', icon: 'align-top', shortcut: ['alt', 'W'] },
  { arrangement: 'CENTER_VERT', label: 'Center vertically', icon: 'align-center-vert', shortcut: ['alt', 'V'] },
  { arrangement: 'BOTTOM', label: 'Align bottom', icon: 'align-bottom', shortcut: ['alt', 'S'] },
];

const DISTRIBUTIONS: Choice[] = [
  {
    arrangement: 'HORIZONTAL',
    label: 'Distribute horizontally',
    icon: 'distribute-horizontally',
    shortcut: ['cmd', 'alt', 'H'],
  },
  {
    arrangement: 'VERTICAL',
    label: 'Distribute vertically',
    icon: 'distribute-vertically',
    shortcut: ['cmd', 'alt', 'V'],
  },
];

type ChoicesProps = { popupId: string; choices: Choice[] };

function ArrangementButtons({ popupId, choices }: ChoicesProps) {
  const dispatch = useAppDispatch();
  const count = useAppSelector((state) => getArrangeableSelection(state).length);

  function arrange(arrangement: Arrangement) {
    dispatch(arrangeSelectedElements(arrangement));
    dispatch(closePopup(popupId));
  }

  return choices.map(({ arrangement, label, icon, shortcut }) => (
    <TooltipSource
      key={arrangement}
      enabled
      tooltipText={label}
      shortcut={shortcut}
      position={TooltipPosition.RIGHT}
      delay={TOOLTIP_DELAY}
      triggerOnMouseEnter
      pollPosition
    >
      <Button aria-label={label} disabled={count < getLeastCount(arrangement)} onClick={() => arrange(arrangement)}>
        <Icon name={icon} />
      </Button>
    </TooltipSource>
  ));
}

const ArrangementTool = ({ name, popupId, choices }: ChoicesProps & { name?: string }) => (
  <ToolbarPopupTool toolName={popupId} name={name} preventFocus>
    <ToolbarPopup
      popupId={popupId}
      buttonSelector={`.${getPopupIdTriggerClass(popupId)}`}
      className={`ArrangementPopup ${capitalize(popupId)}Popup`}
    >
      <div className="tools">
        <ArrangementButtons popupId={popupId} choices={choices} />
      </div>
    </ToolbarPopup>
  </ToolbarPopupTool>
);

export const AlignmentTool = ({ item }: ToolViewProps) => (
  <ArrangementTool name={item.name} popupId={PopupId.ALIGNMENT} choices={ALIGNMENTS} />
);

export const DistributeTool = ({ item }: ToolViewProps) => (
  <ArrangementTool name={item.name} popupId={PopupId.DISTRIBUTE} choices={DISTRIBUTIONS} />
);
