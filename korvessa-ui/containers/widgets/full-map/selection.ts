import type { View } from "korvessa-ui/components/maps/map";
import { MAP_PARAMS, MAP_PARAMS_VALUES } from "korvessa-ui/containers/widgets/full-map/constants";
import {
  HASH_PREFIX_FORMAT,
  objectToString,
  replaceHash,
  stringToObject,
} from "korvessa-utilities/common/url/query-string-helper";
import { isApp } from "korvessa-utilities/lib/app/is-app";
import { omitBy } from "korvessa-vendor/lodash";

/** What of the maps is shown. */
export type Selection = Readonly<{
  selectedMapId: string | undefined;
  selectedLocationIds: readonly string[];
  selectedView: View;
}>;

export type AddressedSelection = Selection &
  Readonly<{
    /** The place of the page from which somebody came. */
    fromDetailPage: string | false;
    disableMapControls: boolean;
  }>;

type Routing = Parameters<typeof stringToObject>[0];

const toText = (value: unknown): string | undefined => (typeof value === "string" && value) || undefined;

/** Earlier addresses hold several places as one text. */
const toList = (value: unknown): string[] =>
  [value].flat().flatMap((one) => (typeof one === "string" && one ? one.split(",") : []));

/** What the address says. */
export function readSelection(routing: Routing, defaultMapId: string | undefined): AddressedSelection {
  const query = stringToObject(routing, MAP_PARAMS_VALUES);
  return {
    selectedMapId: toText(query[MAP_PARAMS.MapId]) ?? defaultMapId,
    selectedLocationIds: toList(query[MAP_PARAMS.MapLocationIds]),
    selectedView: {
      center: toText(query[MAP_PARAMS.Center])?.split(","),
      zoom: toText(query[MAP_PARAMS.Zoom]),
    },
    fromDetailPage: toText(query[MAP_PARAMS.FromDetailPage]) ?? false,
    disableMapControls: MAP_PARAMS.DisableMapControls in query,
  };
}

/** Writes it back, so that a reload and a link show the same. In the admin site the page is not the map's own. */
export function writeSelection({ selectedMapId, selectedLocationIds, selectedView }: Selection): void {
  if (!isApp) return;
  const { center, zoom } = selectedView;
  const query = {
    ...stringToObject(window.location.hash),
    [MAP_PARAMS.MapId]: selectedMapId,
    [MAP_PARAMS.MapLocationIds]: selectedLocationIds,
    [MAP_PARAMS.Center]: center?.join(","),
    [MAP_PARAMS.Zoom]: Number(zoom) ? zoom : undefined,
  };
  const present = omitBy(
    query,
    (value) => value === undefined || (Array.isArray(value) && value.length === 0),
  );
  replaceHash(`${HASH_PREFIX_FORMAT}?${objectToString(present)}`);
}
