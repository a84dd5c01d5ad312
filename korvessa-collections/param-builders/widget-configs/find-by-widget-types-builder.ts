/*
 * Selects widget configs by type; an empty list becomes `$in: []` and matches none, while an
 * absent one sets no condition.
 */
import { schema } from "korvessa-platform/schema/schema";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export default ({ optional = false } = {}) =>
  paramBuilder(
    schema({ widgetTypes: { type: Array, optional, maxCount: 1000 }, "widgetTypes.$": String }),
    ({ widgetTypes }) => (widgetTypes ? { widgetType: { $in: widgetTypes } } : {}),
  );
