/*
 * Remembers in a cookie that a prompt was closed, and draws the control that closes it. The
 * control only reports the click through onClose; calling remember, and asking isDismissed before
 * showing, is up to the prompt.
 */
import { BUTTON_ROLE } from "korvessa-ui/components/shared/button-role";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { getCookie, setCookie } from "korvessa-utilities/cookie";
import { isDevelopment } from "korvessa-utilities/constants/environments";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";

/** Days for which a closed prompt stays away. */
const EXPIRES = 30;

export const isDismissed = (cookie: string): boolean => Boolean(getCookie(cookie));

/**
 * Browsers send a secure cookie over HTTPS alone, so the flag is left off in development and in
 * Cordova.
 */
export const remember = (cookie: string): void =>
  setCookie(cookie, true, { expires: EXPIRES, secure: !isDevelopment() && !isCordova() });

type Props = Readonly<{ styleName: StyleName; icon: string; onClose: () => void }>;

export const CloseControl = ({ styleName, icon, onClose }: Props) => (
  <div {...styleName("closeButton")} {...BUTTON_ROLE} aria-label="Close" onClick={onClose}>
    <i className={icon} aria-hidden />
  </div>
);
