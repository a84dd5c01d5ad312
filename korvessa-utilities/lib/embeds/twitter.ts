/*
 * Loads the service's script, empties the element and has the widget library build a timeline in
 * it from an address.
 */
import { serviceAddress } from "korvessa-utilities/constants/service-address";
import { loadScript } from "korvessa-vendor/load-script";

type Source = Readonly<{ sourceType: "URL"; url: string }>;
type Options = Readonly<{ height: string; limit: number }>;

declare global {
  var twttr:
    | Readonly<{
        widgets: Readonly<{
          createTimeline(source: Source, element: Element, options: Options): Promise<Element | undefined>;
        }>;
      }>
    | undefined;
}

const script = (): string => serviceAddress("twitterWidgets", "https://platform.twitter.com/widgets.js");

/** Draws the timeline of an address into the element. The service's script comes with the first one. */
export async function openTwitterTimeline(element: Element, url: string, options: Options): Promise<void> {
  await loadScript(script());
  const widgets = globalThis.twttr?.widgets;
  if (!widgets) throw new Error("Twitter's script has come without its timelines");
  // The library adds its timeline to what the element holds, so an earlier one would stay above
  // it. Emptying comes after the checks: if the script fails to load, the old content remains.
  element.replaceChildren();
  await widgets.createTimeline({ sourceType: "URL", url }, element, options);
}
