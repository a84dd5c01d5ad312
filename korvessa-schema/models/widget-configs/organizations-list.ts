/*
 * Extends the common widget configuration with the order of organizations and, for grouping by
 * type, a list of group options. Each list entry follows a schema of its own, which requires a key
 * and a name and may hold label ids.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { unusedWhen } from "korvessa-schema/models/widget-configs/common/unused-when";
import { Id, schema } from "korvessa-platform/schema/schema";
import { flag } from "korvessa-schema/types/optional";
import { GROUP_SORT_TYPES } from "korvessa-utilities/constants/organizations";

/** How organizations with certain labels are shown. */
const groupOptionSchema = schema({
  /** The size of their tiles: a key of `DEFAULT_GROUP_OPTIONS`; with any other they are small. */
  key: String,
  name: String,
  labelsIds: { type: Array, optional: true },
  "labelsIds.$": Id,
  includeDescriptionOnTiles: flag,
  includeTagsOnTiles: flag,
  useColorBorders: flag,
});

/**
 * `groupSortType` is not optional, but an insert without it gets the alphabetical default. Under
 * that default the condition on `groupSortOptions` holds, so groups only count together with
 * `BY_TYPE`.
 */
const organizationsListSchema = widgetConfigSchema.extend(
  schema({
    groupSortType: {
      type: String,
      allowedValues: [GROUP_SORT_TYPES.ALPHABETICALLY.value, GROUP_SORT_TYPES.BY_TYPE.value],
      defaultValue: GROUP_SORT_TYPES.ALPHABETICALLY.value,
    },
    groupSortOptions: {
      type: Array,
      optional: true,
      ...unusedWhen("groupSortType", (type) => type === GROUP_SORT_TYPES.ALPHABETICALLY.value, {
        isList: true,
      }),
    },
    "groupSortOptions.$": groupOptionSchema,
  }),
);

export default organizationsListSchema;
