/*
 * Keeps which flashes are open and which were closed, while the reducer also asks the notices
 * module to open or close the matching notice. Opening, tying to a job and closing all find a
 * flash by its id, and an id stands at most once among the open ones.
 */
import { FLASH_CLOSE, FLASH_JOB, FLASH_OPEN } from "korvessa-ui/actions/flashes";
import type { FlashAction, FlashPayload } from "korvessa-ui/actions/flashes";
import { closeNotice, openNotice } from "korvessa-ui/notifications/notices";
import { _console } from "korvessa-utilities/common/console";
import { List, Map } from "korvessa-vendor/immutable";
import type { MapOf } from "korvessa-vendor/immutable";

type OpenFlash = Readonly<{ id: string; jobId?: string | undefined }>;

export type FlashesState = MapOf<{
  flashes: List<OpenFlash>;
  /** In the order in which they were closed. */
  clearedFlashes: List<OpenFlash>;
}>;

const initial: FlashesState = Map({ flashes: List<OpenFlash>(), clearedFlashes: List<OpenFlash>() });

const idOf = (payload: FlashPayload): string => ("id" in payload ? payload.id : payload._id);

const indexOf = (state: FlashesState, id: string): number =>
  state.get("flashes").findIndex((flash) => flash.id === id);

const add = (state: FlashesState, flash: OpenFlash): FlashesState =>
  state.update("flashes", (flashes) => flashes.push(flash));

/**
 * The job may be reported before its flash opens. The entry is then added here, and the later
 * FLASH_OPEN finds the id and leaves the entry, with its jobId, as it is.
 */
function tieToJob(state: FlashesState, { id, jobId }: Required<OpenFlash>): FlashesState {
  const index = indexOf(state, id);
  return index < 0
    ? add(state, { id, jobId })
    : state.update("flashes", (flashes) => flashes.set(index, { id, jobId }));
}

function clear(state: FlashesState, id: string): FlashesState {
  const index = indexOf(state, id);
  const flash = state.get("flashes").get(index);
  // An index of -1 makes `get` return the last flash, so without the index check closing an
  // unknown id would clear the wrong one.
  if (index < 0 || !flash) return state;
  return state
    .update("clearedFlashes", (cleared) => cleared.push(flash))
    .update("flashes", (flashes) => flashes.delete(index));
}

/** Lists the open flashes. What is on the screen follows after the dispatch. */
export default function reducer(state: FlashesState = initial, action: FlashAction): FlashesState {
  switch (action.type) {
    case FLASH_OPEN: {
      const { payload } = action;
      if (!payload) {
        _console.log("Null payload");
        return state;
      }
      const id = idOf(payload);
      openNotice(id, payload);
      // Opening an id again passes the new payload to the notice but leaves the list alone.
      return indexOf(state, id) < 0 ? add(state, { id, jobId: payload.jobId }) : state;
    }
    case FLASH_JOB:
      return tieToJob(state, action.payload);
    case FLASH_CLOSE:
      closeNotice(action.payload.id);
      return clear(state, action.payload.id);
    default:
      return state;
  }
}
