import { isCordova } from "korvessa-platform/environment";
import { setting } from "korvessa-platform/settings";

/** The server's own files, which stored texts name by their paths: what was uploaded, and the pictures of codes. */
export const UPLOADS_PATH = "/uploads";
export const QR_CODES_PATH = "/qr-codes";

/** A phone app's page comes from the phone, and its settings say where the server is. */
const serverOfPhone = (): string | undefined => {
  const address = isCordova ? setting("public.appHost") : undefined;
  return typeof address === "string" ? new URL(address).origin : undefined;
};

/** Where the server is. */
export const serverAddress = (): string => serverOfPhone() ?? location.origin;

const BEFORE_PATH = new RegExp(`"(?=(?:${UPLOADS_PATH}|${QR_CODES_PATH})/)`, "g");

/** What the server has sent, as JSON: on a phone its paths would lead to the phone, so they get the server's address. */
export function fromServer(json: string): string {
  const server = serverOfPhone();
  return server === undefined ? json : json.replace(BEFORE_PATH, `"${server}`);
}

/** The same back, so that what a phone stores holds for everybody. */
export function toServer(json: string): string {
  const server = serverOfPhone();
  return server === undefined ? json : json.replaceAll(`"${server}${UPLOADS_PATH}/`, `"${UPLOADS_PATH}/`);
}
