/*
 * Answers with a calendar link on the community's own host, built from the community, the kind of
 * agenda and, for somebody signed in, who is reading. A simulated call looks nothing up and gets
 * null, so only the server gives out links.
 */
import { pathOfAgenda } from "korvessa-api/api/meetings/calendar-file";
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { signInOf } from "korvessa-platform/accounts/sessions";
import { getCollection } from "korvessa-platform/collection/registry";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { flag } from "korvessa-schema/types/optional";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const argumentSchema = schema({ myAgenda: flag }).extend(scopedSchema);

/** The address of the event's agenda, or of the caller's own, as a file for their calendar. */
export const agendaFile = new ValidatedMethod<
  DocumentOf<typeof argumentSchema>,
  Readonly<{ url: string }> | null
>({
  name: "meetings/meetings#ics",
  schema: argumentSchema,
  isCleaned: true,
  isRead: true,
  authorizable: { loggedInOnly: false },
  mixins: [scoped],
  run({ myAgenda = false }) {
    const { isSimulation, communityId, userId, connection } = this;
    const community = !isSimulation && getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
    // Visitors can have the event's agenda, but their own needs a user id.
    if (!community || (myAgenda && !userId)) return null;
    const { mailedTo } = signInOf(connection) ?? {};
    // For a visitor this holds no object, and spreading it below adds nothing. The mailed address
    // is left out entirely when the sign-in has none, rather than being passed as undefined.
    const reader = userId && { userId, ...(mailedTo !== undefined && { mailedTo }) };
    const agenda = { communityId: community._id, isOwn: myAgenda, ...reader };
    return { url: `${community.appHost()}${pathOfAgenda(agenda)}` };
  },
});
