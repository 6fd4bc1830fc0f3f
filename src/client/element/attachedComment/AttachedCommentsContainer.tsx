import { getLocation } from '#common/elements/utils/elementPropertyUtils.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
// biome-ignore lint/suspicious/noImportCycles: a comment that is attached to an element is an element too
import { Element, type ElementProps } from '../Element.tsx';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import './AttachedCommentsContainer.scss';

type PinProps = Pick<
  ElementProps,
  'elementId' | 'currentBoardId' | 'gridSize' | 'permissions' | 'boardSection' | 'isPresentational'
>;

/** A pin never leaves its host's box, however that shrinks. */
const keepInside = (length: unknown) => `clamp(0%, ${typeof length === 'string' ? length : '0%'}, 100%)`;

function CommentAttached(props: PinProps) {
  const position = getLocation(useAppSelector((state) => getElementByIdSelector(state, props)))?.position;
  return (
    <div className="CommentAttached HotSpot" style={{ left: keepInside(position?.x), top: keepInside(position?.y) }}>
      <Element {...props} />
    </div>
  );
}

/** The pins of one host, placed in the box of its element. */
export const AttachedCommentsContainer = ({
  threadIds,
  ...props
}: Omit<PinProps, 'elementId'> & { threadIds: string[] }) => (
  <div className="AttachedCommentsContainer">
    {threadIds.map((id) => (
      <CommentAttached key={id} {...props} elementId={id} />
    ))}
  </div>
);
