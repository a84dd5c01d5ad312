/*
 * Describes the screen from three sources: the user agent, the window's size and orientation in
 * the store, and the preview mode. The hook works out the real screen first. In the admin site the
 * previewed screen then takes its place, and the real one stays readable under the names ending in
 * "Admin".
 */
import type { StoreState } from "korvessa-ui/store-state";
import { readUserAgent } from "korvessa-ui/util/user-agent";
import { logPreview } from "korvessa-utilities/common/logs/preview";
import { PREVIEW_MODES } from "korvessa-utilities/constants/devices";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { isSupervisor } from "korvessa-utilities/lib/supervisor/is-supervisor";
import { useMemo } from "korvessa-vendor/react";
import { shallowEqual, useSelector } from "korvessa-vendor/react-redux";

type Screen = Readonly<{
  /** Shows the phone's layout. */
  isMobile: boolean;
  isDesktop: boolean;
  isTablet: boolean;
  inLandscape: boolean;
  inPortrait: boolean;
}>;

/** The same of the real screen, where the page shows a previewed one. */
type RealScreen = Readonly<{ [Name in keyof Screen as `${Name}Admin`]: Screen[Name] }>;

/**
 * The "Admin" fields are there only in the admin site or for a supervisor, hence `Partial`.
 */
export type DeviceData = Screen &
  Partial<RealScreen> &
  Readonly<{
    /**
     * Judged by the user agent alone: a narrow window on a desktop computer has `isMobile` true
     * but this false.
     */
    isDeviceMobile: boolean;
    /** As a class name: "mobile-os-ios-17-2". */
    osVersion: string;
  }>;

type Options = Readonly<{
  /** Who asks, for the log. */
  name?: string;
  /** Only of the real screen. */
  useOnlyDevice?: boolean;
}>;

const previewedScreen = (isPhonePreview: boolean): Screen => ({
  isMobile: isPhonePreview,
  isDesktop: !isPhonePreview,
  isTablet: false,
  inLandscape: false,
  inPortrait: isPhonePreview,
});

/**
 * Makes a new object at each call, so it needs `shallowEqual`; without that every store action
 * would render the component again.
 */
const selectWindow = ({ browser, preview }: StoreState) => ({
  isNarrow: browser.lessThan.medium,
  isLandscape: browser.orientation === "landscape",
  isPhonePreview: preview?.mode === PREVIEW_MODES.MOBILE,
});

/** The kind of device on which the page is shown; in the admin site the one whose preview is shown. */
export function useDeviceData(options: Options & Readonly<{ useOnlyDevice: true }>): RealScreen;
export function useDeviceData(options?: Options & Readonly<{ useOnlyDevice?: false }>): DeviceData;
/**
 * For callers who know only at run time whether `useOnlyDevice` is set.
 */
export function useDeviceData(options?: Options): DeviceData | RealScreen;
export function useDeviceData({ name = "Unnamed", useOnlyDevice = false }: Options = {}):
  | DeviceData
  | RealScreen {
  const { isNarrow, isLandscape, isPhonePreview } = useSelector(selectWindow, shallowEqual);
  const { userAgent } = navigator;
  // Keeps the same object between renders, on which the memo below depends.
  const device = useMemo(() => readUserAgent(userAgent), [userAgent]);

  return useMemo(() => {
    // A narrow window counts as mobile on any device. A desktop window below medium in landscape
    // gives `isMobile` and `inLandscape` true, `isDesktop` and `isTablet` false. When not mobile,
    // both orientations are false.
    const isMobile = device.isPhone || isNarrow;
    const inLandscape = isMobile && isLandscape;
    const screen: Screen = {
      isMobile,
      isDesktop: !isMobile,
      isTablet: isMobile && device.isTablet,
      inLandscape,
      inPortrait: isMobile && !inLandscape,
    };
    const realScreen: RealScreen = {
      isMobileAdmin: screen.isMobile,
      isDesktopAdmin: screen.isDesktop,
      isTabletAdmin: screen.isTablet,
      inLandscapeAdmin: screen.inLandscape,
      inPortraitAdmin: screen.inPortrait,
    };
    // Leaves before the preview is considered, so these values are the same in and outside the
    // admin site.
    if (useOnlyDevice) return realScreen;
    // With a phone previewed in a wide admin window, `isMobile` is true and `isMobileAdmin` false.
    const data: DeviceData = {
      ...(isAdmin ? previewedScreen(isPhonePreview) : screen),
      ...(isAdmin || isSupervisor ? realScreen : {}),
      isDeviceMobile: device.isPhone,
      osVersion: `mobile-os-${device.osName}-${device.osVersion}`.toLowerCase().replaceAll(".", "-"),
    };
    // Within the memo, so it logs when the data is computed anew and not at each render.
    if (name === "RenderSite") logPreview(`with-device-data from ${name}`, data);
    return data;
  }, [device, isNarrow, isLandscape, isPhonePreview, useOnlyDevice, name]);
}
