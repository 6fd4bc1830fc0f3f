import {
  type KeyboardEvent,
  type Ref,
  useEffect,
  useEffectEvent,
  useId,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { DEFAULT_CUSTOM_COLOR } from '#common/colors/colorConstants.ts';
import { isPlatformDesktopAppMode } from '../../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { stopEventPropagation } from '../../utils/dom/domUtil.ts';
import { isForInputMethod } from '../../utils/keyboard/keyBindings.ts';
import { OutsideClickManager } from '../popupPanel/OutsideClickManager.tsx';
import { FloatingPanel } from '../tooltips/FloatingPanel.tsx';
import { TooltipPosition } from '../tooltips/tooltipConstants.ts';
import { ColorChooser } from './ColorChooser.tsx';
import { clearTemporaryColorStyles } from './colorPreview.ts';
import { OPEN_COLOR_PICKER_EVENT_NAME } from './OpenColorPickerEvent.ts';

export type CustomColorInputHandle = { open: () => void };

export type CustomColorInputProps = {
  ref?: Ref<CustomColorInputHandle>;
  className?: string;
  /** What the chooser points at; without it, the place where this view stands. */
  anchorSelector?: string;
  initialColor?: string;
  /** Called once, when the chooser is left with a colour. */
  setColor: (color: string) => void;
  setTempColor?: (color: string) => void;
  /** Takes back what `setTempColor` has shown. Called before `setColor`, and when the choice is given up. */
  onPreviewEnd?: () => void;
  openerEventTarget?: EventTarget;
  onOpen?: () => void;
  /** The chooser has closed. */
  onBlur?: () => void;
};

// These events stay inside: the panel may belong to an element, and must not pass for a part of the board.
const KEPT_EVENTS = {
  onMouseDown: stopEventPropagation,
  onClick: stopEventPropagation,
  onDoubleClick: stopEventPropagation,
  onContextMenu: stopEventPropagation,
};

function ChooserPanel(props: CustomColorInputProps & { anchorSelector: string; onClose: () => void }) {
  const triedColor = useRef<string>(undefined);

  function endPreview() {
    if (!triedColor.current) return;
    triedColor.current = undefined;
    clearTemporaryColorStyles();
    props.onPreviewEnd?.();
  }

  const endLatestPreview = useEffectEvent(endPreview);
  useEffect(() => () => endLatestPreview(), []);

  function handleChange(color: string) {
    triedColor.current = color;
    props.setTempColor?.(color);
  }

  function close(color?: string) {
    endPreview();
    if (color) props.setColor(color);
    props.onClose();
  }

  function handleKeyDown(event: KeyboardEvent) {
    event.stopPropagation();
    if (event.key === 'Escape' && !isForInputMethod(event.nativeEvent)) close();
  }

  return (
    <FloatingPanel
      selector={props.anchorSelector}
      position={isPlatformDesktopAppMode(platformSingleton) ? TooltipPosition.RIGHT : TooltipPosition.TOP}
      distance={15}
      className="light"
      pollPosition
    >
      <OutsideClickManager visible closePopup={() => close(triedColor.current)}>
        <div role="dialog" aria-label="Custom color" tabIndex={-1} onKeyDown={handleKeyDown} {...KEPT_EVENTS}>
          <ColorChooser
            initialColor={props.initialColor ?? DEFAULT_CUSTOM_COLOR}
            onChange={handleChange}
            onDone={close}
          />
        </div>
      </OutsideClickManager>
    </FloatingPanel>
  );
}

/** A chooser for any colour, opened by code. "Done" and a press outside keep the colour; Escape gives it up. */
export function CustomColorInput({ ref, ...props }: CustomColorInputProps) {
  const { openerEventTarget } = props;
  const id = useId();
  const [isOpen, setIsOpen] = useState(false);

  function open() {
    setIsOpen(true);
    props.onOpen?.();
  }

  function handleClose() {
    setIsOpen(false);
    props.onBlur?.();
  }

  useImperativeHandle(ref, () => ({ open }));

  const handleOpenEvent = useEffectEvent(open);
  useEffect(() => {
    const listener = () => handleOpenEvent();
    openerEventTarget?.addEventListener(OPEN_COLOR_PICKER_EVENT_NAME, listener);
    return () => openerEventTarget?.removeEventListener(OPEN_COLOR_PICKER_EVENT_NAME, listener);
  }, [openerEventTarget]);

  return (
    <div id={id} className={props.className}>
      {isOpen && (
        <ChooserPanel {...props} anchorSelector={props.anchorSelector ?? `[id="${id}"]`} onClose={handleClose} />
      )}
    </div>
  );
}
