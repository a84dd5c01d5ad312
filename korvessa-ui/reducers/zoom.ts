import type { ZoomAction } from "korvessa-ui/actions/zoom";
import { SET_JOINED, SET_JOIN_URL } from "korvessa-ui/actions/zoom";
import { Map } from "korvessa-vendor/immutable";
import type { MapOf } from "korvessa-vendor/immutable";

/** The address of the video meeting on the page, and the id of the meeting that the person has joined. */
export type ZoomState = MapOf<{ joinUrl: string | null; joined: string | null }>;

const initial: ZoomState = Map<{ joinUrl: string | null; joined: string | null }>({
  joinUrl: null,
  joined: null,
});

export default function reducer(state: ZoomState = initial, action: ZoomAction): ZoomState {
  switch (action.type) {
    case SET_JOIN_URL:
      return state.set("joinUrl", action.payload.joinUrl);
    case SET_JOINED:
      return state.set("joined", action.payload.meetingId);
    default:
      return state;
  }
}
