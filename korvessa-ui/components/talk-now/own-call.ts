/**
 * Somebody may have several tabs open. The one in which they have called goes to the meeting, once, also when it was
 * loaded anew while the call rang.
 */
const KEY = "talkNowCall";

export function noteOwnCall(callId: string): void {
  try {
    sessionStorage.setItem(KEY, callId);
  } catch {
    // Without storage the meeting is a click away, in the window of the call.
  }
}

/** Whether this tab has made the call and has not followed it yet. */
export function takeOwnCall(callId: string): boolean {
  try {
    if (sessionStorage.getItem(KEY) !== callId) return false;
    sessionStorage.removeItem(KEY);
    return true;
  } catch {
    return false;
  }
}
