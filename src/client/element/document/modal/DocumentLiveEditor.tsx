import { Extension } from '@tiptap/core';
import { Plugin } from '@tiptap/pm/state';
import type { LiveTextProps } from '../../../components/documentEditor/elementTextTypes.ts';
import type { GetTextProps } from '../../../components/documentEditor/extensions/commonExtensions.ts';
import { LiveText } from '../../../components/documentEditor/live/LiveText.tsx';
import { getCardTiptapExtensions } from '../../card/editor/cardTiptapExtensions.ts';

/** In pixels. */
const ROOM_AROUND_CARET = { top: 20, bottom: 70, left: 0, right: 0 };

const KeepCaretInView = Extension.create({
  name: 'keepCaretInView',
  addProseMirrorPlugins: () => [
    new Plugin({ props: { scrollThreshold: ROOM_AROUND_CARET, scrollMargin: ROOM_AROUND_CARET } }),
  ],
});

const getExtensions = (getProps: GetTextProps) => [...getCardTiptapExtensions(getProps), KeepCaretInView];

export const DocumentLiveEditor = (props: LiveTextProps) => <LiveText {...props} getExtensions={getExtensions} />;
