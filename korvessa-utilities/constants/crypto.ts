import { setting } from "korvessa-platform/settings";

const secret = setting("loginQrCodeSecret");

/**
 * The key under which login QR codes are encrypted and read: the private setting `loginQrCodeSecret`.
 * Absent in the browser and where no such codes are used; nothing is then encrypted.
 */
export const LOGIN_QR_CODE_SECRET = typeof secret === "string" && secret !== "" ? secret : undefined;
