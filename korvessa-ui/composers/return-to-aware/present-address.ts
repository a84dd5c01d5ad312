import { AUTH_TOKEN_QUERY_PARAM_NAME, JWT_QUERY_PARAM_NAME } from "korvessa-utilities/constants/auth";
import { CONFIGS } from "korvessa-utilities/constants/system-pages";

/** They sign somebody in or out, once. */
const SPENT = [AUTH_TOKEN_QUERY_PARAM_NAME, JWT_QUERY_PARAM_NAME, "logout"];

/** Where the reader is, with the search and the filters of the page: the path to which a detour leads back. */
export function presentAddress(): string {
  const { pathname, search, hash } = window.location;
  const parameters = search.split(/[?&]/).filter((part) => part && !SPENT.includes(part.split("=")[0] ?? ""));
  return `${pathname}${parameters.length > 0 ? `?${parameters.join("&")}` : ""}${hash}`;
}

const { LOGIN, LOGOUT, SIGN_UP, RECOVER_PASSWORD } = CONFIGS;
const ENTRANCES = [LOGIN, LOGOUT, SIGN_UP, RECOVER_PASSWORD].map(({ route }) => route);

/** To where signing in leads back: the reader's page, unless they are on their way from one already. */
export const addressToReturnTo = (stored: string | undefined): string | undefined =>
  ENTRANCES.includes(window.location.pathname) ? stored : presentAddress();
