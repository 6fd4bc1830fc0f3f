import { useState } from 'react';
import { Specimen } from '../../gallery/Specimen.tsx';
import { EllipsisAnimation } from '../animations/EllipsisAnimation.tsx';
import { StyledButton } from '../buttons/StyledButton.tsx';
import { BoardOperationSpinner } from './BoardOperationSpinner.tsx';
import { LoadingPlaceholder } from './LoadingPlaceholder.tsx';
import { LogoSpinner } from './LogoSpinner.tsx';
import { PageLoader } from './PageLoader.tsx';
import { ProcessingPage } from './ProcessingPage.tsx';
import { SpinnerContainer } from './SpinnerContainer.tsx';

export function Loaders() {
  const [show, setShow] = useState(true);
  return (
    <>
      <Specimen label="Spinners">
        <StyledButton onClickFn={() => setShow(!show)}>Fade</StyledButton>
        <SpinnerContainer show={show} fadeIn strokeWeightMultiplier={2} />
        <LogoSpinner show={show} fadeIn />
        <LogoSpinner animate={false} />
        <span>
          Typing
          <EllipsisAnimation />
        </span>
      </Specimen>
      <Specimen label="Placeholders" stacked>
        <LoadingPlaceholder mode="icon" width={3.2} height={3.2} />
        <LoadingPlaceholder height={1.2} />
        <LoadingPlaceholder width={12} height={1.2} />
      </Specimen>
      <Specimen label="With a message" stacked>
        <BoardOperationSpinner>Copying the board</BoardOperationSpinner>
        <ProcessingPage>
          Signing you in
          <div className="disclaimer">This takes a moment.</div>
        </ProcessingPage>
      </Specimen>
      <Specimen label="The page while it loads" stacked wide>
        <div style={{ height: '20rem' }}>
          <PageLoader />
        </div>
      </Specimen>
    </>
  );
}
