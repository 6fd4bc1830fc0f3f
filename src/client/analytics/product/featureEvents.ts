import type { ShareRequest } from '#common/api/sharingApi.ts';
import { BoardSection } from '#common/boards/boardConstants.ts';
import type { ElementLocation, MaybeElement } from '#common/elements/elementModel.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isTask } from '#common/elements/utils/elementTypeUtils.ts';
import { ExportFormat, ExportMimeType } from '#common/export/exportConstants.ts';
import type { BoardIcon } from '#common/icons/iconTypes.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { ONBOARDING_EDUCATION_CODES } from '#common/users/userEducationConstants.ts';
import { hasSeen } from '#common/users/userEducationUtil.ts';
import { HOUR } from '#common/utils/timeUtil.ts';
import { intercomService } from '../supportChat/intercomService.ts';
import { amplitudeService } from './amplitudeService.ts';
import { takeTurn } from './rateLimit.ts';

const { sendEvent, sendFeatureEvent } = amplitudeService;

const MULTI_REFRESH_LIMIT = 10 * HOUR;

const ELEMENT_EXPLANATIONS = ['NOTE', 'DOCUMENT', 'LINE', 'LINK', 'COLUMN', 'BOARD'] as const;

const LINEAR_FORMAT_NAMES: Partial<Record<ExportMimeType, string>> = {
  [ExportMimeType.PDF]: 'pdf',
  [ExportMimeType.DOCX]: 'docx',
  [ExportMimeType.PLAIN_TEXT]: 'txt',
};

const SHARE_TYPE_NAMES: Partial<Record<number, string>> = {
  [PERMISSION_VALUES.FULL_ACCESS]: 'edit',
  [PERMISSION_VALUES.READ_AND_FEEDBACK]: 'feedback',
};

const getPermissionsTypeFriendlyName = (permissions: number) => SHARE_TYPE_NAMES[permissions] ?? 'read';

const PREFERENCE_NAMES = { LANGUAGE_PREFERENCE: 'Language preference', CURRENCY_PREFERENCE: 'Currency preference' };

function getZoomType(scale: number) {
  if (scale === 1) return 'RESET_ZOOM';
  return scale > 1 ? 'ZOOM_IN' : 'ZOOM_OUT';
}

function mapToOldExportFormat(format: ExportFormat, fileType: ExportMimeType) {
  if (format === ExportFormat.linear) return LINEAR_FORMAT_NAMES[fileType] ?? 'md';
  return fileType === ExportMimeType.PDF ? 'pdf-html' : 'png-html';
}

type Drop = { element: MaybeElement; location?: ElementLocation; isCopy: boolean };
type IconChoice = { boardId?: string; icon: BoardIcon; searchQuery?: string; setMode: 'user_action' | 'board_create' };

/** The events that take more than a line to work out. They stand here so that their features stay light. */
export const featureEvents = {
  /** Counts only a zoom that reaches or crosses full size, and once for each device. */
  sendAmplitudeZoomEvent(previous: number, scale: number) {
    if (getZoomType(previous) === getZoomType(scale) || !takeTurn('zoom', Number.POSITIVE_INFINITY)) return;
    sendFeatureEvent('Zoom changed', 'ZOOM', { zoomType: getZoomType(scale) });
    intercomService.update({ has_used_zoom: true });
  },

  sendAmplitudeZoomToFitEvent: (scale: number) =>
    sendFeatureEvent('Zoom to fit', 'ZOOM_TO_FIT', { zoomType: getZoomType(scale) }),

  dropped({ element, location, isCopy }: Drop) {
    const isIntoOwnInbox = location?.section === BoardSection.INBOX && location.parentId === getParentId(element);
    if (location?.section === BoardSection.TRASH) intercomService.trackEvent('moved-element-to-trash-drag');
    else if (isCopy) intercomService.trackEvent('duplicated-element-opt-drag');
    else if (isTask(element)) sendEvent({ eventType: 'Dragged to-do item' });
    else if (isIntoOwnInbox && isElementOnCanvas(element))
      intercomService.trackEvent('moved-element-to-unsorted-notes');
  },

  exported: (format: ExportFormat, fileType: ExportMimeType) =>
    sendFeatureEvent('Exported document', 'EXPORTED_DOCUMENT', {
      format: mapToOldExportFormat(format, fileType),
    }),

  boardIconSet: ({ icon, searchQuery, ...choice }: IconChoice) =>
    sendEvent({
      eventType: 'Set board icon',
      eventProperties: {
        ...choice,
        searchQuery: searchQuery?.toLowerCase(),
        iconType: icon.type,
        iconId: icon.id,
        iconName: icon.name,
        iconUrl: icon.png,
      },
    }),

  boardShared({ addUserIds = [], addNewUserEmails = [], permissions = PERMISSION_VALUES.FULL_ACCESS }: ShareRequest) {
    const usersAdded = addUserIds.length + addNewUserEmails.length;
    const shareType = getPermissionsTypeFriendlyName(permissions);
    sendFeatureEvent('Shared a board with someone', 'INVITED_USER', { shareType, usersAdded });
  },

  preferenceSet: (property: keyof typeof PREFERENCE_NAMES, value: string) =>
    sendEvent({
      eventType: 'Set preference',
      eventProperties: { preference: PREFERENCE_NAMES[property], value },
      userProperties: { [property]: value },
    }),

  themeSwitched: ({ mode, theme }: { mode: string; theme: string | null }) =>
    sendEvent({
      eventType: 'Switched theme',
      eventProperties: { mode, theme },
      userProperties: { THEME: theme },
    }),

  presentationEntered({ hideComments, disableEditing }: { hideComments?: boolean; disableEditing?: boolean }) {
    if (hideComments) sendEvent({ eventType: 'Presentation mode hide comments enabled' });
    if (disableEditing) sendEvent({ eventType: 'Presentation mode prevent editing enabled' });
    sendEvent({ eventType: 'Entered presentation mode' });
  },

  educationChanged(mask: number) {
    if (ELEMENT_EXPLANATIONS.every((name) => hasSeen(mask, ONBOARDING_EDUCATION_CODES[`EXPLAIN_${name}`]))) {
      sendEvent({ eventType: 'Viewed all element explanation tooltips' });
    }
  },

  refreshedRepeatedly(reportPageAction: (name: string) => void) {
    if (!takeTurn('app_multi_refresh', MULTI_REFRESH_LIMIT)) return;
    sendEvent({ eventType: 'App multi refresh' });
    reportPageAction('appMultiRefresh');
  },
};
