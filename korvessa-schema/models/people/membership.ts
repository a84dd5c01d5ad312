import { type FieldContext, Id, schema } from "korvessa-platform/schema/schema";
import { flag } from "korvessa-schema/types/optional";
import { virtual } from "korvessa-schema/utils/custom";
import { COMMUNICATION_PREFERENCES } from "korvessa-utilities/constants/notifications";

/** Whose account is worth an attack is nobody's business. */
const standing = { ...flag, readers: "owner" } as const;
/** When somebody did something is for themselves and the administrators. */
const moment = { type: Date, optional: true, readers: "owner" } as const;

const channel = {
  type: schema({ disableAll: { type: Boolean, optional: true } }),
  optional: true,
  defaultValue: {},
} as const;

/** What somebody wants to receive: by channel, and by type of notification. */
const communicationSettings = {
  type: schema({
    email: channel,
    push: channel,
    bulletin: channel,
    all: { type: schema(COMMUNICATION_PREFERENCES), optional: true, defaultValue: {} },
  }),
  optional: true,
  defaultValue: {},
  readers: "owner",
} as const;

/** Forms switch a profile off; one that cannot be hidden stays in the lists all the same. */
const isListed = ({ sibling }: FieldContext): boolean | undefined => {
  const isHidden = sibling("_isHidden").value;
  return typeof isHidden === "boolean" ? sibling("cannotBeHidden").value === true || !isHidden : undefined;
};

/** How a person takes part: in the whole account, or with a profile in one community. */
const membershipSchema = schema({
  isAdmin: standing,
  /** Belongs to the platform's own staff. */
  isKorvessaAdmin: standing,
  isEventStaff: standing,
  /** Answers the calls to the booth of the organisation that they staff. */
  isTalkNowStaff: { ...flag, readers: "members" },
  cannotBeHidden: standing,
  /** Members find the profile in lists. */
  isVisible: { ...flag, autoValue: isListed },
  _isHidden: { ...flag, ...virtual() },
  /** The id in an outside system. */
  externalId: { type: String, optional: true, min: 1, max: 50, readers: "owner" },
  firstSignedInAt: moment,
  lastSignedInAt: moment,
  firstRegisteredAt: moment,
  communicationPreferences: communicationSettings,
  firstAndroidLoginAt: moment,
  firstIOSLoginAt: moment,
  disabledCommunications: communicationSettings,
  firstVisibleAt: moment,
  checkedInEventAt: moment,
  checkedInEventByPersonId: { ...Id, optional: true, readers: "owner" },
});

export default membershipSchema;
