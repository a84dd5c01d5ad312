/**
 * Marks a link for the phone app. The app claims the marked links of its community's host, so that a phone which
 * has it opens them there, while somebody who browses stays in the browser.
 */
export function addOpenNativeApp(address: string): string {
  const [page = "", ...hash] = address.split("#");
  const marked = `${page}${page.includes("?") ? "&" : "?"}openNativeApp=true`;
  return [marked, ...hash].join("#");
}
