import { getBrowserInfo } from "korvessa-utilities/common/browser-info";

export type DeviceKind = Readonly<{ osName: string; osVersion: string; isPhone: boolean; isTablet: boolean }>;

const OS_VERSION = /(?:OS X|OS|Android|Windows NT|Windows Phone(?: OS)?) ?([\d._]+)/;
const PHONE = /iPhone|iPod|Windows Phone|Android.*Mobile|Mobile;.*Firefox/i;
const TABLET = /iPad|Tablet|Kindle|Silk|Android/i;

/** What a user agent says of the device. A system that it does not name is "unknown". */
export function readUserAgent(userAgent: string): DeviceKind {
  const isPhone = PHONE.test(userAgent);
  return {
    osName: getBrowserInfo(userAgent).os ?? "unknown",
    osVersion: OS_VERSION.exec(userAgent)?.[1]?.replaceAll("_", ".") ?? "unknown",
    isPhone,
    isTablet: !isPhone && TABLET.test(userAgent),
  };
}
