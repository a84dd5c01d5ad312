import type { IncomingHttpHeaders } from "node:http";
import { findSessionUser } from "korvessa-platform/accounts/login-tokens";

/** Who is signed in on the page that has sent a plain web request with its session's token; null for a visitor. */
export function sessionUser({ authorization = "" }: IncomingHttpHeaders): string | null {
  const [, token] = /^Bearer ([\w-]+)$/.exec(authorization) ?? [];
  return (token && findSessionUser(token)) || null;
}
