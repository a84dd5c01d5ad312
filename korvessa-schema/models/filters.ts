import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { communityOwned, key } from "korvessa-schema/types/helpers";
import { flag } from "korvessa-schema/types/optional";
import sortBy from "korvessa-schema/types/sort-by";
import timestamps from "korvessa-schema/types/timestamps";
import { filtersCommonSchema } from "korvessa-utilities/common/schema/filters";
import { FILTER_TARGETS } from "korvessa-utilities/constants/filter-targets";
import { LIST_FILTER_GROUP } from "korvessa-utilities/constants/list-filter";
import { valuesOf } from "korvessa-utilities/constants/table";

const ids = { type: Array, optional: true } as const;

/**
 * Conditions under a name: they narrow a list, or choose the audience of a campaign or the players of a game. Of
 * those that belong to campaigns only administrators may know.
 */
const filterSchema = filtersCommonSchema({ comparatorOptional: false })
  .extend(
    schema({
      name: String,
      /** One condition is enough. */
      disjunctive: flag,
      target: { type: String, optional: true, allowedValues: valuesOf(FILTER_TARGETS) },
      group: {
        type: String,
        optional: true,
        allowedValues: valuesOf(LIST_FILTER_GROUP),
        defaultValue: LIST_FILTER_GROUP.CUSTOM,
      },
      widgetConfigIds: ids,
      "widgetConfigIds.$": Id,
      campaignIds: { ...ids, readers: "administrators" },
      "campaignIds.$": Id,
      isGamePlayerSelector: flag,
      limit: { type: Number, optional: true },
    }),
  )
  .extend(key({ setFrom: "name" }))
  .extend(sortBy())
  .extend(timestamps)
  .extend(communityOwned())
  .readableBy("everyone");

export type Filter = DocumentOf<typeof filterSchema>;

export default filterSchema;
