/*
 * Puts the tag manager's loader into the head of a browser page, and a hidden frame at the top of
 * the body for readers without scripts. The container id is read from the public settings once,
 * when the module loads, so a later change of the setting has no effect.
 */
import { isServer } from "korvessa-platform/environment";
import { setting, settings } from "korvessa-platform/settings";
import { serviceAddress } from "korvessa-utilities/constants/service-address";

const tagId = setting("analyticsSettings.GoogleTagManager.tagId", settings.public);

const TAG_MANAGER = serviceAddress("tagManager", "https://www.googletagmanager.com");

/** Adds the tag manager to the page. Without a container id in the settings there is nothing to add. */
export function loadGoogleTag(): boolean {
  if (isServer || typeof tagId !== "string" || tagId === "") return false;
  const id = encodeURIComponent(tagId);

  const snippet = document.createElement("script");
  snippet.textContent = `(function(w,d,s,l,i){w[l]=w[l]||[];w[l].push({"gtm.start":new Date().getTime(),event:"gtm.js"});
var f=d.getElementsByTagName(s)[0],j=d.createElement(s);j.async=true;j.src=i;f.parentNode.insertBefore(j,f);
})(window,document,"script","dataLayer",${JSON.stringify(`${TAG_MANAGER}/gtm.js?id=${id}`)});`;
  // The snippet runs as soon as it is appended, and finds at least itself as the script to insert
  // the loader before.
  document.head.append(snippet);

  const frame = document.createElement("iframe");
  frame.src = `${TAG_MANAGER}/ns.html?id=${id}`;
  frame.height = "0";
  frame.width = "0";
  frame.setAttribute("style", "display:none;visibility:hidden");
  const withoutScripts = document.createElement("noscript");
  withoutScripts.append(frame);
  document.body.prepend(withoutScripts);
  return true;
}
