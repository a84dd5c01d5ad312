import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import { flag } from "korvessa-schema/types/optional";
import timestamps from "korvessa-schema/types/timestamps";
import { hasMany, hasOne } from "korvessa-schema/utils/associations";
import { exclusiveWith, requiredWhenUnset } from "korvessa-schema/utils/custom";
import { CRUD, GROUPS, SIDES, WHEN } from "korvessa-utilities/constants/permissions";
import { valuesOf } from "korvessa-utilities/constants/table";

/**
 * The date by which a rule counts as removed. The rule itself stays, so that a default that somebody removed
 * does not come back when the defaults are built again.
 */
export const DEFER_DATE_ATTRIBUTE = "customRemovedAt";

const action = { type: String, allowedValues: valuesOf(CRUD) } as const;

/** A rule: who holds one of the source roles can, or cannot, do these actions on what holds a target role. */
const permissionSchema = schema(
  {
    group: { type: String, optional: true, allowedValues: valuesOf(GROUPS) },
    when: { type: String, optional: true, allowedValues: valuesOf(WHEN) },
    can: { type: Array, ...requiredWhenUnset("cannot"), ...exclusiveWith("cannot") },
    "can.$": action,
    cannot: { type: Array, ...requiredWhenUnset("can") },
    "cannot.$": action,
    systemAttribute: flag,
    /** An administrator has changed the rule. */
    isCustom: flag,
    /** The roles of new labels join the sources, or the targets. */
    autoUpdateSource: flag,
    autoUpdateTarget: flag,
    [DEFER_DATE_ATTRIBUTE]: { type: Date, optional: true },
  },
  "everyone",
)
  .extend(hasMany(SIDES.SOURCE, { minCount: 1 }))
  .extend(hasMany(SIDES.TARGET, { minCount: 1 }))
  .extend(hasOne(SIDES.ON, { optional: true }))
  .extend(timestamps)
  .extend(communityOwned());

export type Permission = DocumentOf<typeof permissionSchema>;

export default permissionSchema;
