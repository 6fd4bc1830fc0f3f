import { useEffect, useRef } from 'react';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import { isEditableSelector } from '../../workspace/workspaceSelector.ts';
import { type CanvasNodes, isOnEmptyCanvas } from '../canvasNodes.ts';
import type { MarqueeRect } from './selectionMarqueeUtils.ts';
import { startCanvasMarquee } from './startCanvasMarquee.ts';
import './SelectionMarquee.scss';

type SelectionMarqueeProps = { nodes: CanvasNodes; setSelectionMarqueeActive: (isActive: boolean) => void };

/** Stands in the scroll area. The rectangle is styled by hand, so that following the pointer redraws no view. */
export function SelectionMarquee({ nodes, setSelectionMarqueeActive }: SelectionMarqueeProps) {
  const store = useAppStore();
  const isEditable = useAppSelector(isEditableSelector);
  const rectRef = useRef<HTMLDivElement>(null);

  useEffect(() => {
    const style = rectRef.current?.style;
    if (!isEditable || !style) return undefined;
    let stop: (() => void) | undefined;

    const draw = ({ left, top, width, height }: MarqueeRect) => {
      style.cssText = `display: block; left: ${left}px; top: ${top}px; width: ${width}px; height: ${height}px`;
    };

    const setActive = (isActive: boolean) => {
      style.cssText = '';
      setSelectionMarqueeActive(isActive);
    };

    const handleMouseDown = (press: MouseEvent) => {
      if (press.button !== 0 || press.defaultPrevented || !isOnEmptyCanvas(press)) return;
      stop?.();
      stop = startCanvasMarquee({ press, store, nodes, setActive, draw });
    };

    nodes.scrollArea.addEventListener('mousedown', handleMouseDown);
    return () => {
      nodes.scrollArea.removeEventListener('mousedown', handleMouseDown);
      stop?.();
    };
  }, [store, nodes, isEditable, setSelectionMarqueeActive]);

  return <div ref={rectRef} className="SelectionMarquee" />;
}
