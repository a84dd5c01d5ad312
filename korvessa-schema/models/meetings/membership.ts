import { setting, settings } from "korvessa-platform/settings";
import { type AutoValueContext, type FieldContext, Id, schema } from "korvessa-platform/schema/schema";
import { linkReaders } from "korvessa-schema/models/meetings/link-readers";
import { communityOwned } from "korvessa-schema/types/helpers";
import { flag, text } from "korvessa-schema/types/optional";
import removable from "korvessa-schema/types/removable";
import timestamps from "korvessa-schema/types/timestamps";
import { hasMany, hasOne } from "korvessa-schema/utils/associations";
import { requiredWhenUnset, virtual } from "korvessa-schema/utils/custom";
import { MEETINGS_ZEMLO_VANITY_URL, ZOOM_URL } from "korvessa-utilities/constants/meetings";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";

/** Who was there, and who waits, is between the member and those who run the event. */
const attendance = { type: Date, optional: true, readers: "owner" } as const;
const attendant = { ...Id, optional: true, readers: "owner" } as const;

/** The address under which a browser joins what a join address opens in the service's own program. */
function toBrowserUrl(joinUrl: string): string {
  const client = setting("korvessaZoomClientURL", settings.public);
  const hosted =
    typeof client === "string"
      ? joinUrl.replace(MEETINGS_ZEMLO_VANITY_URL, () => client).replace(ZOOM_URL, () => client)
      : joinUrl;
  return hosted.replace(/\/[w,j]+\/(\d+)/, "/wc/$1/join");
}

/** Follows the join address and never comes from outside. Addresses with a personal token work as they are. */
function deriveBrowserUrl({ sibling, parent, unset }: AutoValueContext): string | null | undefined {
  const { isSet, value } = sibling("joinUrl");
  // All of the member's access goes; a change inside it would contradict that.
  if (parent().operator === "$unset") return undefined;
  if (isSet && typeof value !== "string") return null;
  if (typeof value === "string" && !value.includes("tk=")) return toBrowserUrl(value);
  unset();
  return undefined;
}

const { optional: hasStartUrl } = requiredWhenUnset("startUrl");

/** A member's own way into the video meeting: to host it, or to join. */
const externalWebinar = schema({
  registrantId: text,
  zoomPanelistId: text,
  startUrl: { ...text, regEx: RegEx.Url, readers: linkReaders("owner") },
  joinUrl: {
    type: String,
    regEx: RegEx.Url,
    readers: linkReaders("owner"),
    // A panelist who is taken off loses the address alone.
    optional: (context) => context.operator === "$unset" || hasStartUrl(context),
  },
  joinUrlWeb: { ...text, regEx: RegEx.Url, readers: linkReaders("owner"), autoValue: deriveBrowserUrl },
});

const stampWaitList = ({ value, sibling }: FieldContext): Date | null | undefined => {
  const isWaiting = sibling("_waitListNow").value;
  if (isWaiting === false) return null;
  return isWaiting === true && !value ? new Date() : undefined;
};

/** Ties a person to a meeting. The roles say how: as attendee, speaker, requestor, or as one who declined. */
const membershipSchema = schema(
  {
    isVisible: { ...flag, defaultValue: true },
    checkedInAt: attendance,
    checkedInByPersonId: attendant,
    checkedOutAt: attendance,
    checkedOutByPersonId: attendant,
    waitListedAt: { ...attendance, autoValue: stampWaitList },
    /** Puts the member on the wait list, or takes them off. */
    _waitListNow: { ...flag, ...virtual() },
    externalWebinar: { type: externalWebinar, optional: true, readers: "owner" },
    externalWebinarIsReady: { ...flag, readers: "owner" },
    /** The member's place among the speakers. */
    position: { type: Number, optional: true },
    reminderSent: { ...flag, readers: "nobody" },
  },
  "everyone",
)
  .extend(hasOne("meeting", { optional: true }))
  .extend(hasOne("person", { optional: true }))
  .extend(hasMany("roles", { optional: true }))
  .extend(timestamps)
  .extend(removable)
  .extend(communityOwned());

export default membershipSchema;
