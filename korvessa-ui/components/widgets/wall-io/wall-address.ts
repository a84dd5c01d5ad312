import type { WallIoWidgetConfig } from "korvessa-schema/models/widget-configs/wall-io";
import { setting, settings } from "korvessa-platform/settings";

type WallSettings = Partial<WallIoWidgetConfig>;

const asNumber = (flag: boolean | null | undefined, whenOn = 1): number | undefined =>
  typeof flag === "boolean" ? (flag ? whenOn : 1 - whenOn) : undefined;

/** The address of a wall with what the service is to do with it. A setting that nobody has made is left out. */
export function wallAddress(wallUrl: string, wall: WallSettings): string {
  const partnerId = setting("wallsIoPartnerId", settings.public);
  const query = Object.entries({
    nobackground: asNumber(wall.noBackground),
    show_header: asNumber(wall.hideHeader, 0),
    theme: wall.theme === "default" ? undefined : wall.theme,
    notscrollable: asNumber(wall.notScrollable),
    autoscroll: asNumber(wall.autoScroll),
    videoautoplay: asNumber(wall.videoAutoPlay),
    partner_id: typeof partnerId === "string" ? partnerId : undefined,
  }).flatMap(([name, value]) => (value === undefined || value === null ? [] : [[name, `${value}`]]));
  return `${wallUrl}?${new URLSearchParams(query)}`;
}
