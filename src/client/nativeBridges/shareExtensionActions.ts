import { createTextNode } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { JsonMarkType, type JsonNode, JsonNodeType } from '#common/documentEditor/jsonContent.ts';
import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { ApplicationType } from '#common/platform/platformTypes.ts';
import { getLinkifyMatchesFromText, isOnlyLinkText } from '#common/utils/getLinksFromText.ts';
import { manuallyReportError } from '../analytics/errorReporting.ts';
import { openPopup } from '../components/popupPanel/popupActions.ts';
import { PopupId } from '../components/popupPanel/popupConstants.ts';
import { getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import { createNewElement } from '../element/actions/elementCreateActions.ts';
import { unlessRefused } from '../element/actions/RefusedEditError.ts';
import { addFiles } from '../element/attachments/addFiles.ts';
import { hostGlobals } from '../platform/environment.ts';
import { getNativePlugin, type NativeSharedFile } from '../platform/nativePlugins.ts';
import { getApplicationTypeSelector } from '../platform/platformSelector.ts';
import type { AppThunk, RootState } from '../store/storeTypes.ts';
import { getNewTransactionId } from '../utils/undoRedo/undoRedoTransactionManager.ts';
import type { NativeBridge } from './nativeListeners.ts';
import { navigateToMobileQuickNotes } from './quickNotesBridges.ts';

const creationSource = ElementCreationSource.SHARE_EXTENSION;

/** At the top of the current board's inbox. */
export function getSharedElementLocation(state: RootState) {
  const listId = getCurrentBoardId(state);
  return listId ? buildListLocation({ listId, index: 0 }) : undefined;
}

/** The text is taken character for character, never as markup. */
function toParagraph(line: string): JsonNode {
  const nodes: JsonNode[] = [];
  let position = 0;
  for (const { index, lastIndex, text, url } of getLinkifyMatchesFromText(line)) {
    const link = { type: JsonMarkType.link, attrs: { href: url } };
    nodes.push(createTextNode(line.slice(position, index)), createTextNode(text, [link]));
    position = lastIndex;
  }
  const content = [...nodes, createTextNode(line.slice(position))].filter(({ text }) => text);
  return { type: JsonNodeType.paragraph, ...(line && { content }) };
}

function toElement(text: string) {
  if (isOnlyLinkText(text)) return { elementType: ElementType.LINK_TYPE, content: { url: text } };
  const textContent = { type: JsonNodeType.doc, content: text.split(/\r\n?|\n/).map(toParagraph) };
  return { elementType: ElementType.CARD_TYPE, content: { textContent } };
}

export const createCardElementForShareExtension =
  (text: string): AppThunk =>
  (dispatch, getState) => {
    const location = getSharedElementLocation(getState());
    if (!location) return;
    const transactionId = getNewTransactionId();
    unlessRefused(() => dispatch(createNewElement({ ...toElement(text), location, creationSource, transactionId })));

    const appType = getApplicationTypeSelector(getState());
    if (appType === ApplicationType.androidCapacitor) dispatch(navigateToMobileQuickNotes());
    if (appType === ApplicationType.androidTabletCapacitor) dispatch(openPopup(PopupId.QUICK_NOTES));
  };

const createFileElementForShareExtension =
  ({ uri, mimeType, fileName }: NativeSharedFile): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const location = getSharedElementLocation(getState());
    if (!location) return;
    try {
      const response = await fetch(hostGlobals.Capacitor?.convertFileSrc?.(uri) ?? uri);
      if (!response.ok) throw new Error(`The file was answered with status ${response.status}`);
      const file = new File([await response.blob()], fileName, { type: mimeType });
      await dispatch(addFiles({ files: [file], location, creationSource }));
    } catch (error) {
      manuallyReportError({ errorMessage: 'Unable to create and start uploading shared file.', error });
    }
  };

export const attachShareExtensions: NativeBridge = ({ dispatch }) => {
  const plugin = getNativePlugin('SharePlugin');
  const listeners = [
    plugin?.addListener('shareText', ({ text }) => dispatch(createCardElementForShareExtension(text))),
    plugin?.addListener('shareFile', (file) => dispatch(createFileElementForShareExtension(file))),
  ];
  // The native side holds back what was shared until it hears this.
  void Promise.all(listeners).then(() => plugin?.listenerSetupComplete());
  return listeners;
};
