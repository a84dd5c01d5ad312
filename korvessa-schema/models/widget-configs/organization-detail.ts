import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";
import { flag } from "korvessa-schema/types/optional";
import sortBy from "korvessa-schema/types/sort-by";

const organizationDetailSchema = widgetConfigSchema
  .extend(
    schema({
      disableChat: flag,
      disablePolls: flag,
      /** The description stands apart from the other attributes. */
      detachDescription: flag,
      tradeshowHelpText: { type: String, optional: true },
      /** How many of the organization's meetings are shown. */
      showcaseMeetingLimit: { type: Number, optional: true, defaultValue: 10 },
    }),
  )
  .extend(sortBy({ many: false, fieldName: "showcaseMeetingSortBy" }));

export default organizationDetailSchema;
