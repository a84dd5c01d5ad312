/*
 * Asks the cookie route over real HTTP for one session under different headers, and compares the
 * whole Set-Cookie line. The helper answers the status where no cookie comes, so refusals and
 * cookies are judged alike.
 */
import "imports/sign-in/server/session-cookie";
import { endSessions, startSession } from "korvessa-platform/accounts/login-tokens";
import { SESSION_COOKIE_PATH } from "korvessa-platform/accounts/session-cookie";
import { testStore } from "korvessa-platform/store/testing";
import { startTestWebServer } from "korvessa-platform/web/testing-server";
import { expect, test } from "vitest";

test("a session's cookie goes to the page that shows its token, and over TLS no neighbour can set one", async () => {
  testStore();
  const address = await startTestWebServer();
  const { token } = startSession("maya", null);
  const ask = async (headers: Record<string, string>, origin = "http://fair.localhost:3000") => {
    const answer = await fetch(address + SESSION_COOKIE_PATH, {
      method: "POST",
      headers: { Origin: origin, ...headers },
    });
    const cookie = answer.headers.get("Set-Cookie");
    return cookie === null ? answer.status : decodeURIComponent(cookie);
  };
  const own = { Authorization: `Bearer ${token}` };
  const session = `{"id":"maya","token":"${token}"}; Path=/; Max-Age=34560000; SameSite=Strict`;
  expect(await ask(own)).toBe(`korvessa.session.3000=${session}`);
  // Browsers take a name with the __Host- prefix only with Secure, Path=/ and no Domain, so
  // another host cannot plant it.
  expect(await ask(own, "https://fair.example.com")).toBe(`__Host-korvessa.session=${session}; Secure`);

  // A cookie alone gets no new one: the route wants the token in the Authorization header.
  expect(await ask({ Cookie: `korvessa.session.3000=${encodeURIComponent(session)}` })).toBe(401);
  endSessions("maya");
  expect(await ask(own)).toBe(401);
});
