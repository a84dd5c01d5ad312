/*
 * Extends the common widget configuration with the settings of an agenda. An insert that names no
 * view is filled in with tiles, and with active days for the desktop calendar. The agenda
 * constants are objects whose `value` is stored, while the calendar constants are themselves the
 * stored strings.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";
import { flag } from "korvessa-schema/types/optional";
import {
  AGENDA_VIEWS_TYPES,
  AGENDA_VIEWS_TYPES_VALUES,
  CALENDAR_VIEWS_TYPES,
} from "korvessa-utilities/constants/agenda";
import { valuesOf } from "korvessa-utilities/constants/table";

/** The agenda. */
const meetingsListSchema = widgetConfigSchema.extend(
  schema({
    /** Lets people change between the views. */
    showSwitch: flag,
    alwaysShowSpeakers: flag,
    defaultView: {
      type: String,
      optional: true,
      allowedValues: AGENDA_VIEWS_TYPES_VALUES,
      defaultValue: AGENDA_VIEWS_TYPES.TILES.value,
    },
    defaultDesktopCalendarView: {
      type: String,
      optional: true,
      allowedValues: valuesOf(CALENDAR_VIEWS_TYPES),
      defaultValue: CALENDAR_VIEWS_TYPES.ACTIVE_DAYS,
    },
  }),
);

export default meetingsListSchema;
