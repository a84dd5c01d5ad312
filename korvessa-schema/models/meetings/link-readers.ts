import { setting, settings } from "korvessa-platform/settings";
import type { Readers } from "korvessa-platform/schema/schema";

/**
 * Who gets the video service's own links, which let in whoever has them: these readers, or with the setting
 * `secureZoomURLs` nobody. Then people enter through our own addresses, which ask who comes.
 */
export const linkReaders = (otherwise: Readers): Readers =>
  setting("secureZoomURLs", settings.public) ? "nobody" : otherwise;
