/*
 * Lets the native app show pictures and PDFs in viewers of its own. While the bridge is attached,
 * nativeViewer.present looks up an element in the store, sends a picture to the carousel and tries
 * anything else as a PDF. It answers whether a native viewer was asked to show the element. When
 * the PDF viewer closes, the selection is cleared.
 */
import type { ImQVElement, QVElement } from '#common/elements/elementModel.ts';
import { getElementId, getFile, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { isImage } from '#common/elements/utils/elementTypeUtils.ts';
import { FileType } from '#common/files/fileKinds.ts';
import { toPlainValue } from '#common/utils/immutableHelper.ts';
import { getAttachment } from '../element/attachments/attachmentsSelector.ts';
import { getFileUrl } from '../element/file/fileElementUtils.ts';
import { deselectAllElements } from '../element/selection/selectionActions.ts';
import { currentBoardDeepChildrenSelector } from '../element/selectors/currentBoardDeepChildrenSelector.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import { nativeViewer } from '../hybridApp/nativeViewer.ts';
import { getNativePlugin } from '../platform/nativePlugins.ts';
import { selectIsTabletFormFactor } from '../platform/platformSelector.ts';
import type { RootState } from '../store/storeTypes.ts';
import type { NativeBridge } from './nativeListeners.ts';

/** A picture that is still on its way up is shown from the device. */
function toCarouselImage(state: RootState, element: ImQVElement) {
  const record = toPlainValue(element) as QVElement;
  // The size comes from the attachment together with the data URI, so the two belong to the same
  // picture. Without a data URI the element goes out as it is.
  const { dataUri, width, height } = getAttachment(state, record._id ?? '')?.data ?? {};
  if (!dataUri) return record;
  return {
    ...record,
    content: { ...record.content, image: { ...getImage(record), width, height, original: dataUri } },
  };
}

function presentImage(state: RootState, currentImageId: string) {
  const plugin = getNativePlugin('ImagePresenter');
  // False on a tablet as well as without the plugin, so no carousel opens there.
  if (!plugin || selectIsTabletFormFactor(state)) return false;

  const images = currentBoardDeepChildrenSelector(state).filter(isImage);
  const byId = Object.fromEntries(images.map((image) => [getElementId(image), toCarouselImage(state, image)]));
  // The carousel has to start at a picture that it was given, so an id outside the collected ones
  // is turned down before the call.
  if (!byId[currentImageId]) return false;
  void plugin.presentImageCarousel({ currentImageId, allImages: JSON.stringify(byId) });
  return true;
}

function presentPdf(element: ImQVElement | undefined) {
  const plugin = getNativePlugin('PDFViewer');
  const pdfUrl = getFileUrl(element);
  // The element may be undefined here; that, another file type and a file without an address all
  // answer false.
  if (!plugin || getFile(element)?.type !== FileType.PDF || !pdfUrl) return false;
  void plugin.presentPDFViewer({ pdfUrl });
  return true;
}

export const attachViewers: NativeBridge = ({ dispatch, getState }) => {
  // The state is read on each call, so elements added after attaching are found too.
  nativeViewer.present = (elementId) => {
    const element = getElements(getState()).get(elementId);
    return isImage(element) ? presentImage(getState(), elementId) : presentPdf(element);
  };

  // The second entry is no listener but has the shape of a handle, so detaching also takes the
  // present function away.
  return [
    getNativePlugin('PDFViewer')?.addListener('pdfViewerClosed', () => dispatch(deselectAllElements())),
    Promise.resolve({ remove: () => delete nativeViewer.present }),
  ];
};
