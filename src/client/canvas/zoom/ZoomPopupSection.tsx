import { Button } from '../../components/buttons/Button.tsx';
import { closePopup } from '../../components/popupPanel/popupActions.ts';
import { PopupId } from '../../components/popupPanel/popupConstants.ts';
import { ShortcutKeyGroup } from '../../components/shortcuts/ShortcutKeyGroup.tsx';
import { Slider } from '../../components/slider/Slider.tsx';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { canvasToggleScale } from '../store/canvasActions.ts';
import { isScaledSelector } from '../store/canvasScaleSelector.ts';
import { canvasZoomScaleSelector } from '../store/canvasZoomSelector.ts';
import { zoomReset, zoomToFit } from './zoomActions.ts';
import { ZOOM_PROPS } from './zoomConstants.ts';
import { zoomControllerSingleton } from './zoomControllerSingleton.ts';
import { ZOOM_UNIT } from './zoomDisplayUtils.ts';
import { asPercentage, asRatio, decrementZoomScalePercentage, incrementZoomScalePercentage } from './zoomStepUtils.ts';
import './ZoomPopupSection.scss';

type ZoomCommandProps = { label: string; shortcut?: readonly string[]; onClick: () => void };

const ZoomCommand = ({ label, shortcut, ...button }: ZoomCommandProps) => (
  <Button {...button} className="zoom-command">
    {label}
    <ShortcutKeyGroup shortcut={shortcut} size="small" />
  </Button>
);

function ZoomSlider() {
  const percentage = asPercentage(useAppSelector(canvasZoomScaleSelector));
  const minPercentage = asPercentage(zoomControllerSingleton.current?.getMinScale() ?? ZOOM_PROPS.MIN_SCALE_MAX);

  function handleChange(value: number) {
    // The slider also reports the value that it was given.
    if (value !== percentage) zoomControllerSingleton.current?.zoomTowards(asRatio(value));
  }

  return (
    <Slider
      label="Zoom"
      unit={ZOOM_UNIT}
      min={minPercentage}
      max={asPercentage(ZOOM_PROPS.MAX_SCALE)}
      checkpoint={100}
      value={percentage}
      onChange={handleChange}
      incrementValue={incrementZoomScalePercentage(minPercentage)}
      decrementValue={decrementZoomScalePercentage(minPercentage)}
    />
  );
}

export function ZoomPopupSection() {
  const dispatch = useAppDispatch();
  const isOverview = useAppSelector(isScaledSelector);

  function toggleOverview() {
    dispatch(closePopup(PopupId.VIEW));
    dispatch(canvasToggleScale());
  }

  return (
    <div className="ZoomPopupSection">
      {!isOverview && (
        <>
          <ZoomSlider />
          <ZoomCommand label="Zoom to fit" shortcut={['z']} onClick={() => dispatch(zoomToFit())} />
          <ZoomCommand label="Zoom to 100%" shortcut={['command', '0']} onClick={() => dispatch(zoomReset())} />
        </>
      )}
      <ZoomCommand label={isOverview ? 'Leave the overview' : 'Overview'} onClick={toggleOverview} />
    </div>
  );
}
