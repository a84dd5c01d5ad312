/*
 * Loads the service's script, replaces the element's content with a `blockquote` that names the
 * post, and has the script turn it into the embed.
 */
import { serviceAddress } from "korvessa-utilities/constants/service-address";
import { loadScript } from "korvessa-vendor/load-script";

declare global {
  var instgrm: Readonly<{ Embeds: Readonly<{ process(): void }> }> | undefined;
}

const script = (): string => serviceAddress("instagramEmbed", "https://www.instagram.com/embed.js");

/** Draws a post into the element. The service's script comes with the first one. */
export async function openInstagramPost(element: Element, address: string): Promise<void> {
  await loadScript(script());
  const embeds = globalThis.instgrm?.Embeds;
  if (!embeds) throw new Error("Instagram's script has come without its embeds");
  const place = document.createElement("blockquote");
  place.className = "instagram-media";
  Object.assign(place.dataset, { instgrmPermalink: address, instgrmVersion: "14" });
  element.replaceChildren(place);
  // Gets no element: it looks through the page for the class set above, so the placeholder must be
  // in place first. Nothing here waits for the drawing.
  embeds.process();
}
