/**
 * Builds the actions that carry a join URL or the id of a joined meeting; both accept null.
 */
export const SET_JOIN_URL = "SET_JOIN_URL";
export const SET_JOINED = "SET_JOINED";

export const setJoinUrl = (joinUrl: string | null) => ({ type: SET_JOIN_URL, payload: { joinUrl } }) as const;
export const setJoined = (meetingId: string | null) =>
  ({ type: SET_JOINED, payload: { meetingId } }) as const;

export type ZoomAction = ReturnType<typeof setJoinUrl | typeof setJoined>;
