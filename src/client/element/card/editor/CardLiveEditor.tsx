import type { LiveTextProps } from '../../../components/documentEditor/elementTextTypes.ts';
import { LiveText } from '../../../components/documentEditor/live/LiveText.tsx';
import { getCardTiptapExtensions } from './cardTiptapExtensions.ts';

export const CardLiveEditor = (props: LiveTextProps) => <LiveText {...props} getExtensions={getCardTiptapExtensions} />;
