/**
 * The rooms of the window, from the base up. A file belongs to the longest entry that its path begins with, and uses
 * its own floor and those below. `gallery`, `testing`, `scss` and `public` stand outside.
 */
export const FLOORS = [
  {
    name: 'base',
    holds: 'helpers that know nothing of boards or accounts',
    rooms: ['utils', 'platform', 'logger', 'device', 'session', 'debug/debugUtil', 'debug/debugConstants'],
  },
  {
    name: 'model',
    holds: 'the store, the route, the user, HTTP',
    rooms: [
      ...['store', 'routing', 'user', 'currentBoard', 'theme', 'analytics', 'cms', 'focus', 'hybridApp'],
      ...['utils/services/http', 'utils/services/mediaService', 'utils/services/createMediaService'],
      ...['utils/permissions', 'utils/dnd', 'utils/grid', 'utils/versionService', 'debug/debugStateSelector'],
    ],
  },
  {
    name: 'kit',
    holds: 'buttons, popups, sheets and the like, which know no board',
    rooms: [
      ...['components', 'structural', 'mobile/structural/sheet'],
      ...['components/error/ErrorBoundary', 'components/error/ErrorRenderer', 'components/error/ErrorRendererFrame'],
      ...['components/error/DefaultErrorRenderer', 'components/error/DefaultErrorFurtherDetails'],
    ],
  },
  {
    name: 'board',
    holds: 'the canvas, its elements, their texts, and what keeps them in step',
    rooms: [
      ...['element', 'canvas', 'list', 'offline', 'cache', 'remoteActivity'],
      ...['components/documentEditor', 'components/editor', 'components/editableTitle', 'components/caption'],
      ...['components/collision', 'components/measurementsStore', 'components/colors', 'components/emoji'],
      ...['components/pointsOfInterest', 'components/images/imageColorExtraction', 'components/popupPanel/listItems'],
      ...['components/error', 'utils/socket', 'utils/undoRedo', 'utils/collaboration'],
      ...['user/teamSuggestions', 'user/userActivity'],
    ],
  },
  {
    name: 'pages',
    holds: 'what stands around a board or in its place',
    rooms: [
      ...['workspace', 'mobile', 'inbox', 'user/account', 'admin', 'auth', 'compose', 'debug', 'notifications'],
      ...['version', 'templates', 'components/search', 'element/document/modal', 'app/CurrentBoardIdSynchroniser'],
    ],
  },
  {
    name: 'app',
    holds: 'what puts all of it together',
    rooms: [
      ...['app', 'reducers', 'nativeBridges', 'platform/components', 'platform/screenOrientation', 'pwaApp'],
      ...['index.tsx', 'registerServiceWorker', 'components/modal/modalReducer', 'components/popupPanel/popupReducer'],
    ],
  },
];
