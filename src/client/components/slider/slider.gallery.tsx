/*
 * Shows two live sliders, one with a checkpoint and a unit and one without, each with its value in
 * separate state.
 */
import { useState } from 'react';
import { Specimen } from '../../gallery/Specimen.tsx';
import { Slider } from './Slider.tsx';

export function Sliders() {
  const [zoom, setZoom] = useState(50);
  const [width, setWidth] = useState(20);
  return (
    <Specimen label="With a checkpoint, plain" stacked>
      <Slider label="Zoom" min={10} max={400} checkpoint={100} unit="%" value={zoom} onChange={setZoom} />
      <Slider label="Width" min={10} max={20} value={width} onChange={setWidth} />
    </Specimen>
  );
}
