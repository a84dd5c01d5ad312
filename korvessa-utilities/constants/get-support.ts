import { serviceAddress } from "./service-address";

/** The help desk's page for a new request. */
export const APP_SUPPORT_NEW_REQUEST_URL = serviceAddress("support", "/support");
