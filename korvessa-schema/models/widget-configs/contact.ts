/*
 * Adds the venue's texts, coordinates and image to the common settings. Each may be left out, but
 * a name that is given needs 3 to 300 characters, and a location needs both `lat` and `lng`.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";
import { hasOne } from "korvessa-schema/utils/associations";

/** Where the event takes place, with a map. */
const contactSchema = widgetConfigSchema
  .extend(
    schema({
      venueName: { type: String, optional: true, min: 3, max: 300 },
      venueAddress: { type: String, optional: true, min: 5, max: 300 },
      venueLocation: { type: schema({ lat: Number, lng: Number }), optional: true },
      subHeading: { type: String, optional: true, max: 300 },
    }),
  )
  .extend(hasOne("venueImage", { optional: true }));

export default contactSchema;
