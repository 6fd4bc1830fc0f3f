/*
 * Shows two specimens: a boundary whose child throws once its button is pressed, and the Grammarly
 * renderer on its own with an invented error, so that no extension is needed to see it.
 */
import { useState } from 'react';
import { Specimen } from '../../gallery/Specimen.tsx';
import { StyledButton } from '../buttons/StyledButton.tsx';
import { DefaultErrorRenderer } from './DefaultErrorRenderer.tsx';
import { ErrorBoundary } from './ErrorBoundary.tsx';
import { GrammarlyErrorRenderer } from './GrammarlyErrorRenderer.tsx';

function Fragile() {
  const [isBroken, setIsBroken] = useState(false);
  // Thrown while rendering, because a React error boundary does not catch what a click handler
  // throws.
  if (isBroken) throw new Error('Broken on request');
  return <StyledButton onClickFn={() => setIsBroken(true)}>Break this view</StyledButton>;
}

export const ErrorBoundaries = () => (
  <>
    <Specimen label="A boundary at work" stacked>
      <ErrorBoundary ErrorRenderer={DefaultErrorRenderer}>
        <Fragile />
      </ErrorBoundary>
    </Specimen>
    <Specimen label="A card broken by a browser extension" stacked>
      <GrammarlyErrorRenderer error={new Error('Index out of range')} />
    </Specimen>
  </>
);
