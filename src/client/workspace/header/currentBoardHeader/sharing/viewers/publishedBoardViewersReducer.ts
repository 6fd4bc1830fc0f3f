import { Map } from 'immutable';
import type { ViewsResponse } from '#common/api/sharingApi.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import { USER_GUEST_NAVIGATE, USER_NAVIGATE } from '#common/users/userConstants.ts';

const PUBLISHED_BOARD_VIEWERS_LOAD = 'PUBLISHED_BOARD_VIEWERS_LOAD';

export const loadPublishedBoardViewers = (elementId: string, { views, guestViews }: ViewsResponse) =>
  ({ type: PUBLISHED_BOARD_VIEWERS_LOAD, elementId, views, guestViews }) as const;

type Arrival = { remote?: boolean; newBoardId: string; timestamp: number };
type GuestArrival = Arrival & { type: typeof USER_GUEST_NAVIGATE; deviceId: string };
type UserArrival = Arrival & {
  type: typeof USER_NAVIGATE;
  userId: string;
  permission?: number;
  activity?: { isNewBoardShared?: boolean };
};

/** By board id, for the boards whose viewers have been fetched. */
type PublishedBoardViewersState = Map<string, ViewsResponse>;

const countView = <Visits extends { viewCount: number }>(visits: Visits, lastView: number) => ({
  ...visits,
  lastView,
  viewCount: visits.viewCount + 1,
});

/** The action does not name a newcomer, who is therefore listed only by the next fetch. */
const handleUserNavigate = (viewers: ViewsResponse, { userId, timestamp }: UserArrival): ViewsResponse => ({
  ...viewers,
  views: viewers.views.map((view) => (view.viewer._id === userId ? countView(view, timestamp) : view)),
});

function handleGuestNavigate(viewers: ViewsResponse, { newBoardId, deviceId, timestamp }: GuestArrival): ViewsResponse {
  const known = viewers.guestViews.find((view) => view.deviceId === deviceId);
  const view = countView(known ?? { elementId: newBoardId, deviceId, viewCount: 0 }, timestamp);
  return { ...viewers, guestViews: [...viewers.guestViews.filter((other) => other !== known), view] };
}

export function publishedBoardViewersReducer(
  state: PublishedBoardViewersState = Map(),
  action: ReturnType<typeof loadPublishedBoardViewers> | UserArrival | GuestArrival,
): PublishedBoardViewersState {
  switch (action.type) {
    case PUBLISHED_BOARD_VIEWERS_LOAD:
      return state.set(action.elementId, { views: action.views, guestViews: action.guestViews });
    case USER_NAVIGATE:
      if (!action.remote || !action.activity?.isNewBoardShared || canWrite(action.permission)) return state;
      return state.update(action.newBoardId, (viewers) => viewers && handleUserNavigate(viewers, action));
    case USER_GUEST_NAVIGATE:
      return state.update(action.newBoardId, (viewers) => viewers && handleGuestNavigate(viewers, action));
    default:
      return state;
  }
}
