/*
 * Extends the common widget configuration with the choice of a forum, a heading type and a sort
 * order. `forumId` depends on `forumMode`: its condition holds for every mode except `LINKED`, so
 * also for the default `UNLINKED`. A configuration that names a forum therefore has to set the
 * mode too.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { unusedWhen } from "korvessa-schema/models/widget-configs/common/unused-when";
import { Id, schema } from "korvessa-platform/schema/schema";
import { headingType } from "korvessa-schema/types/heading";
import sortBy from "korvessa-schema/types/sort-by";
import { WIDGET_MODES } from "korvessa-utilities/constants/messages";
import { valuesOf } from "korvessa-utilities/constants/table";

/** The board of a forum. */
const messagesListSchema = widgetConfigSchema
  .extend(
    schema({
      /** How the board finds its forum. */
      forumMode: {
        type: String,
        optional: true,
        allowedValues: valuesOf(WIDGET_MODES),
        defaultValue: WIDGET_MODES.UNLINKED,
      },
      forumId: {
        ...Id,
        optional: true,
        ...unusedWhen("forumMode", (mode) => mode !== WIDGET_MODES.LINKED),
      },
    }),
  )
  .extend(headingType)
  .extend(sortBy());

export default messagesListSchema;
