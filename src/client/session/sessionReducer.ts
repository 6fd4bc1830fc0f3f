import { Map, type MapOf } from 'immutable';
import { randomString } from '#common/uid/randomString.ts';
import { createTimestamp } from '#common/uid/timestamp.ts';
import { getCurrentTime, SECOND } from '#common/utils/timeUtil.ts';
import { getDeviceId } from '../device/deviceService.ts';

type SessionState = MapOf<{ deviceId: string; pageId: string }>;

const createPageId = () => `page_${createTimestamp(getCurrentTime(), SECOND)}${randomString(5)}`;

// Made once, so that the page keeps its identity through the reset at log-out.
const initialState: SessionState = Map({ deviceId: getDeviceId(), pageId: createPageId() });

export const sessionReducer = (state: SessionState = initialState): SessionState => state;
