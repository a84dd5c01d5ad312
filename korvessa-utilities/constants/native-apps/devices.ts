import { table } from "../table";

/** The devices for which the app stores want screenshots. */
export const DEVICES = table({
  NEXUS_5: "Nexus 5",
  NEXUS_7: "Nexus 7",
  NEXUS_10: "Nexus 10",
  IPHONE_8_PLUS: "iPhone 8 Plus",
  IPHONE_XR: "iPhone XR",
  IPAD_PRO: "iPad Pro",
  IPAD_PRO_129: "iPad Pro 129",
});

/** The same devices by the name of their operating system. */
export const DEVICES_BY_OS = table({
  Android: [DEVICES.NEXUS_5, DEVICES.NEXUS_7, DEVICES.NEXUS_10],
  iOS: [DEVICES.IPHONE_8_PLUS, DEVICES.IPHONE_XR, DEVICES.IPAD_PRO, DEVICES.IPAD_PRO_129],
});
