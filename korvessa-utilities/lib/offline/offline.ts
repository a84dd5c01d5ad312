import { defaultConnection } from "korvessa-platform/client/default";
import { ReactiveVariable } from "korvessa-platform/reactivity/variable";
import { logOffline } from "korvessa-utilities/common/logs/offline";
import {
  ConnectionStatus,
  type ConnectionStatusName,
  isOfflineEnabled,
  type OnlineFlag,
} from "korvessa-utilities/lib/offline/helpers";

export { isOfflineEnabled };

/** Written when the flag changes, so the status is the one that caused the last change. */
export type OnlineRecord = Readonly<{
  status: ConnectionStatusName;
  isOnline: OnlineFlag;
  prevStatus: ConnectionStatusName | undefined;
  date: Date;
}>;

/** Nothing until the detection has begun. */
export const onlineRecord = new ReactiveVariable<OnlineRecord | undefined>(undefined);

export const recordOnline = (
  status: ConnectionStatusName,
  isOnline: OnlineFlag,
  prevStatus: ConnectionStatusName | undefined,
): void => onlineRecord.set({ status, isOnline, prevStatus, date: new Date() });

/** For those who know it without a connection to look at. */
export const setOnline = (isNowOnline: boolean): void =>
  isNowOnline
    ? recordOnline(ConnectionStatus.CONNECTED, "online", undefined)
    : recordOnline(ConnectionStatus.OFFLINE, "offline", undefined);

let lastSeen: OnlineFlag | undefined;

/**
 * Whether the client counts as online. The plain form answers what the last reactive reader has seen, and false
 * before there was one: the start-up begins the detection and the offline notice before anything else.
 */
export function isOnline({
  callerName = "",
  reactive = false,
}: Readonly<{ callerName?: string; reactive?: boolean }> = {}): boolean {
  if (!reactive) return lastSeen === "online";
  const now = onlineRecord.get()?.isOnline;
  if (lastSeen !== undefined && lastSeen !== now)
    logOffline(`isOnline:${callerName}:status was ${lastSeen} and now isOnline=${now}`);
  lastSeen = now;
  return now === "online";
}

/** A reactive source. */
export const isConnecting = (): boolean =>
  defaultConnection().status().status === ConnectionStatus.CONNECTING;

const isDeviceRead = new ReactiveVariable(false);

/** Says that the screens have what the device keeps, or that it keeps nothing. */
export const noteDeviceRead = (): void => isDeviceRead.set(true);

/** Whether what a page does not find may still come from the device. A reactive source. */
export const mayComeFromDevice = (): boolean =>
  isOfflineEnabled() && !isDeviceRead.get() && !defaultConnection().status().connected;
