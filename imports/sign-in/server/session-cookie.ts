import { sessionUser } from "korvessa-api/utils/access/session-user";
import { SESSION_COOKIE_PATH, sessionCookieAt } from "korvessa-platform/accounts/session-cookie";
import { stringify } from "korvessa-platform/ejson";
import { respondText } from "korvessa-platform/web/respond";
import { route } from "korvessa-platform/web/routes";

/** The longest time for which browsers keep a cookie. Whether the session goes on is asked when somebody comes with it. */
const SECONDS = 400 * 24 * 60 * 60;

/** The page shows its session's token, which no other site can: so nobody is led into a stranger's session. */
route("POST", SESSION_COOKIE_PATH, ({ headers }, response) => {
  const { authorization = "", origin = "" } = headers;
  const user = sessionUser(headers);
  if (!user || !URL.canParse(origin)) return respondText(response, 401, "Nobody is signed in here");
  const page = new URL(origin);
  const session = stringify({ id: user.userId, token: authorization.replace("Bearer ", "") });
  const secure = page.protocol === "https:" ? "; Secure" : "";
  response.writeHead(204, {
    "Set-Cookie": `${sessionCookieAt(page)}=${encodeURIComponent(session)}; Path=/; Max-Age=${SECONDS}; SameSite=Strict${secure}`,
    "Cache-Control": "no-store",
  });
  response.end();
});
