import { table } from "../table";

/** To which host a personal link in a message leads; the buttons of the templates carry it in `linkto`. */
export const AUTH_LINK_TARGETS = table({ APP_HOST: "appHost", ADMIN_HOST: "adminHost" });
