import type { IncomingHttpHeaders } from "node:http";
import { findSessionUser, type SignedIn } from "korvessa-platform/accounts/login-tokens";

/** Who is signed in on the page that has sent a plain web request with its session's token; nothing for a visitor. */
export function sessionUser({ authorization = "" }: IncomingHttpHeaders): SignedIn | undefined {
  const [, token] = /^Bearer ([\w-]+)$/.exec(authorization) ?? [];
  return token === undefined ? undefined : findSessionUser(token);
}
