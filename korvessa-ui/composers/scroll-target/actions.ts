/**
 * Makes the four actions by which a scroll target enters the store, leaves it, and has its flag
 * raised or lowered. Each carries just a name, which must equal what the target's `getName`
 * returns, since the reducer finds the flag by it.
 */
export const SCROLL_TARGET_INITIALIZE = "SCROLL_TARGET_INITIALIZE";
export const SCROLL_TARGET_DESTROY = "SCROLL_TARGET_DESTROY";
export const SCROLL_TARGET_SCROLL_START = "SCROLL_TARGET_SCROLL_START";
export const SCROLL_TARGET_SCROLL_STOP = "SCROLL_TARGET_SCROLL_STOP";

const about =
  <const Type extends string>(type: Type) =>
  ({ name }: Readonly<{ name: string }>) => ({ type, payload: { name } });

export const initialize = about(SCROLL_TARGET_INITIALIZE);
export const destroy = about(SCROLL_TARGET_DESTROY);
/** Asks the target of this name to scroll itself into view. */
export const scrollStart = about(SCROLL_TARGET_SCROLL_START);
export const scrollStop = about(SCROLL_TARGET_SCROLL_STOP);

export type ScrollTargetAction = ReturnType<
  typeof initialize | typeof destroy | typeof scrollStart | typeof scrollStop
>;
