import { useState } from 'react';
import { Specimen } from '../../gallery/Specimen.tsx';
import { StyledButton } from '../buttons/StyledButton.tsx';
import { ColorBar } from '../colors/ColorBar.tsx';
import { ElementTag } from '../elements/ElementTag.tsx';
import { Icon } from '../icons/Icon.tsx';
import { DetailView } from './DetailView.tsx';
import { IconView } from './IconView.tsx';

const file = { iconElement: <Icon name="image-missing" />, titleElement: 'Planting plan', secondaryElement: '2.4 MB' };

export function ElementPieces() {
  const [hasLeft, setLeft] = useState(false);
  return (
    <>
      <Specimen label="Detail view, strip on top" stacked>
        <ColorBar colorName="GREEN" />
        <DetailView {...file} />
      </Specimen>
      <Specimen label="Icon view, strip at the left" stacked>
        <ColorBar colorName="#af72ff" orientation="left" />
        <IconView {...file} />
      </Specimen>
      <Specimen label="Tag">
        <ElementTag forceLeave={hasLeft}>Tomas</ElementTag>
        <StyledButton onClickFn={() => setLeft(!hasLeft)}>Come or go</StyledButton>
      </Specimen>
    </>
  );
}
