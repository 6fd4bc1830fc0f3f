import { Extension } from '@tiptap/core';
import { Plugin } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import type { LiveTextProps } from '#client/components/documentEditor/elementTextTypes.ts';
import type { GetTextProps } from '#client/components/documentEditor/extensions/commonExtensions.ts';
import { LiveText } from '#client/components/documentEditor/live/LiveText.tsx';
import { animateScrollIntoView } from '#client/utils/animation/animateScrollIntoView.ts';
import { clientRectToScrollContentRect } from '#client/utils/dom/scroll.ts';
import { getCardTiptapExtensions } from '../../card/editor/cardTiptapExtensions.ts';

/** The room in pixels. */
const ROOM_AROUND_CARET = { top: 20, bottom: 70, left: 0, right: 0 };

/**
 * A document glides after its caret. It jumps to one that is more than a screen away, as when a long document is opened
 * by typing, and in a phone's sheet, since the keyboard moves the page as well.
 */
function createCaretFollower() {
  let stop: (() => void) | undefined;

  function handleScrollToSelection(view: EditorView) {
    stop?.();
    const scroller = view.dom.closest<HTMLElement>('[data-scrollable]');
    if (!scroller || scroller.closest('.Sheet')) return false;
    const caret = view.coordsAtPos(view.state.selection.head, 1);
    const { top, bottom, height } = scroller.getBoundingClientRect();
    if (caret.top > bottom + height || caret.bottom < top - height) return false;
    stop = animateScrollIntoView({
      scrollableParent: scroller,
      targetRect: clientRectToScrollContentRect(scroller, caret),
      margins: ROOM_AROUND_CARET,
      interpolationFactor: 0.2,
      givesWay: true,
    });
    return true;
  }

  return new Plugin({
    props: { handleScrollToSelection, scrollThreshold: ROOM_AROUND_CARET, scrollMargin: ROOM_AROUND_CARET },
    view: () => ({ destroy: () => stop?.() }),
  });
}

const KeepCaretInView = Extension.create({
  name: 'keepCaretInView',
  addProseMirrorPlugins: () => [createCaretFollower()],
});

const getExtensions = (getProps: GetTextProps) => [...getCardTiptapExtensions(getProps), KeepCaretInView];

export const DocumentLiveEditor = (props: LiveTextProps) => <LiveText {...props} getExtensions={getExtensions} />;
