import { SESSION_KEY } from "korvessa-platform/accounts/login-session";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";

/**
 * What a browser gets that follows a link to a live meeting. Such a request does not say who is signed in. The page
 * does: it sends the session's token to its own address, and goes where the answer says.
 */
export const ENTRANCE_PAGE = `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>To the meeting</title>
<style>
body{margin:0;min-height:100vh;display:grid;place-content:center;justify-items:center;font:1.125rem/1.5 system-ui,sans-serif;padding:1rem;text-align:center}
</style>
<p id="state" role="status">Taking you to the meeting…</p>
<a id="sign-in" href="/${APP_PATHS.LOGIN}" hidden>Sign in</a>
<noscript>Please allow scripts for this page.</noscript>
<script type="module">
const show = (text) => { document.getElementById("state").textContent = text };
try {
  // Where the browser has emptied the storage, the session stands in its cookie alone.
  const cookie = (location.protocol === "https:" ? "__Host-" : "") + "${SESSION_KEY}" + (location.port && "." + location.port) + "=";
  const kept = document.cookie.split("; ").find((each) => each.startsWith(cookie))?.slice(cookie.length) ?? "null";
  const { token } = JSON.parse(localStorage.getItem("${SESSION_KEY}") ?? decodeURIComponent(kept)) ?? {};
  const headers = token ? { Authorization: "Bearer " + token } : {};
  const answer = await fetch(location.href, { method: "POST", headers });
  const { url, message } = await answer.json();
  if (url) location.replace(url);
  else show(message);
  document.getElementById("sign-in").hidden = answer.status !== 401;
} catch {
  show("The meeting cannot be reached now. Please load this page again.");
}
</script>
</html>
`;
