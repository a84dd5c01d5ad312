import { nonreactive } from "korvessa-platform/reactivity/computation";
import { ReactiveVariable } from "korvessa-platform/reactivity/variable";

const online = new ReactiveVariable(true);

/** Told by whoever watches the connection. */
export const setOnline = (isNowOnline: boolean): void => online.set(isNowOnline);

/** Whether the server can be reached. The reactive form makes a computation run again when that changes. */
export const isOnline = ({ reactive = false }: { reactive?: boolean; callerName?: string } = {}): boolean =>
  reactive ? online.get() : nonreactive(() => online.get());
