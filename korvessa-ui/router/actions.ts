import type { RouterLocation } from "korvessa-ui/router/location";

export const LOCATION_CHANGE = "@@router/LOCATION_CHANGE";
export const CALL_HISTORY_METHOD = "@@router/CALL_HISTORY_METHOD";

/** Says that the browser has gone somewhere. */
export const locationChange = (location: RouterLocation) =>
  ({ type: LOCATION_CHANGE, payload: location }) as const;

const navigate =
  <const Method extends string>(method: Method) =>
  (path: string) =>
    ({ type: CALL_HISTORY_METHOD, payload: { method, path } }) as const;

/** Goes to an address within the application. */
export const push = navigate("push");
/** The same, in the place of the current entry of the browser's history. */
export const replace = navigate("replace");

export const go = (steps: number) =>
  ({ type: CALL_HISTORY_METHOD, payload: { method: "go", steps } }) as const;
export const goBack = () => go(-1);

export type LocationAction = ReturnType<typeof locationChange>;
export type HistoryAction = ReturnType<typeof push | typeof replace | typeof go>;
