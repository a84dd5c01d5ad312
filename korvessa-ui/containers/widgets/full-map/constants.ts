import { table, valuesOf } from "korvessa-utilities/constants/table";

/** What the address says about the map on the page. */
export const MAP_PARAMS = table({
  MapId: "mapId",
  MapLocationIds: "mapLocationIds",
  Center: "center",
  Zoom: "zoom",
  FromDetailPage: "fromDetailPage",
  DisableMapControls: "disableMapControls",
});

export const MAP_PARAMS_VALUES = valuesOf(MAP_PARAMS);
