import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { communityOwned, key } from "korvessa-schema/types/helpers";
import { flag } from "korvessa-schema/types/optional";
import timestamps from "korvessa-schema/types/timestamps";
import { hasOne } from "korvessa-schema/utils/associations";
import { virtual } from "korvessa-schema/utils/custom";

/** What a person can be in a community's meetings. */
const roleSchema = schema(
  {
    name: String,
    isSystem: { ...flag, defaultValue: false },
    hideOnCards: flag,
    hideOnDetails: flag,
    /** Else who gets the role is shown in the lists of people from then on. */
    allowAttendeeToBeHidden: flag,
    enabledForWebinarPanelist: flag,
    enabledForWebinarHost: flag,
    /** The label of people who have the role, by id, key or name; it becomes `labelId`. */
    _label: { type: Object, blackbox: true, optional: true, ...virtual() },
  },
  "everyone",
)
  .extend(key({ setFrom: "name", permanent: true }))
  .extend(hasOne("label", { optional: true }))
  .extend(timestamps)
  .extend(communityOwned());

export type MeetingRole = DocumentOf<typeof roleSchema>;

export default roleSchema;
