/*
 * Adds the kind of campaign and the number to show to the common widget settings, then merges in
 * the shared heading fields. A configuration that names neither gets bulletins and a limit of 5,
 * and `modality` takes nothing outside MODALITY_VALUES.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";
import { headingType } from "korvessa-schema/types/heading";
import { MODALITY, MODALITY_VALUES } from "korvessa-utilities/constants/communication/modality";

export const DEFAULT_CAMPAIGN_GALLERY_MODALITY = MODALITY.BULLETIN;
export const DEFAULT_CAMPAIGN_GALLERY_LIMIT = 5;

/** The latest campaigns of one kind that reached the reader. */
const campaignsGallerySchema = widgetConfigSchema
  .extend(
    schema({
      modality: {
        type: String,
        allowedValues: MODALITY_VALUES,
        defaultValue: DEFAULT_CAMPAIGN_GALLERY_MODALITY,
      },
      limit: { type: Number, optional: true, defaultValue: DEFAULT_CAMPAIGN_GALLERY_LIMIT },
    }),
  )
  .extend(headingType);

export default campaignsGallerySchema;
