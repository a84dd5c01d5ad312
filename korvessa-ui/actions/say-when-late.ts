import { show } from "korvessa-ui/actions/flashes";
import type { AppDispatch } from "korvessa-ui/store-state";
import { FLASH_DELAY, FLASH_INFO } from "korvessa-utilities/constants/flashes";

/** In milliseconds. It takes much longer until a connection that has just gone is noticed. */
export const PATIENCE = 5000;

const LATE = "This is kept, and not sent yet. It will be saved as soon as the connection is back.";

/** Says so to whoever waits for an answer for too long. What it answers ends that. */
export function sayWhenLate(dispatch: AppDispatch): () => void {
  const timer = setTimeout(() => dispatch(show(LATE, FLASH_INFO, undefined, false, FLASH_DELAY)), PATIENCE);
  return () => clearTimeout(timer);
}
