import { setting, settings } from "korvessa-platform/settings";

/** The host from which links in mails lead to the app, which is also the one that answers for the mails. */
const ownHost = (): string => {
  const host = settings.public["appHost"];
  return typeof host === "string" && URL.canParse(host) ? new URL(host).hostname : "localhost";
};

/** Whether nobody has chosen the address. */
export const isMadeUp = (address: string): boolean =>
  ["localhost", ownHost()].some((host) => address === `no-reply@${host}`);

/** The address from which the installation's mails come. Server only. */
export function noReplyAddress(): string {
  const given = setting("mail.from");
  return typeof given === "string" ? given : `no-reply@${ownHost()}`;
}
