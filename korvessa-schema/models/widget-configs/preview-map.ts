/*
 * Extends the common widget configuration with a map, a location on it and a zoom. Both ids are
 * optional, so a configuration can be stored before either is chosen; the zoom falls back to the
 * default from the constants.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { Id, schema } from "korvessa-platform/schema/schema";
import { DEFAULT_MAP_ZOOM_CONFIG, MAP_ZOOM_CONFIGS } from "korvessa-utilities/constants/maps";
import { valuesOf } from "korvessa-utilities/constants/table";

/** A map with one location marked. */
const previewMapSchema = widgetConfigSchema.extend(
  schema({
    mapId: { ...Id, optional: true },
    locationId: { ...Id, optional: true },
    zoom: {
      type: String,
      optional: true,
      allowedValues: valuesOf(MAP_ZOOM_CONFIGS),
      defaultValue: DEFAULT_MAP_ZOOM_CONFIG,
    },
    isScoped: { type: Boolean, optional: true },
  }),
);

export default previewMapSchema;
