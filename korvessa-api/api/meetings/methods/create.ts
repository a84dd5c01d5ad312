/*
 * Stores a new private meeting together with the people asked to it. The mixins run from the last
 * listed to the first: invitation checks the recipients and narrows the fields, byVideo adds its
 * defaults, and creatable writes the result.
 */
import { requireMayInvite } from "korvessa-api/api/meetings/access";
import { givenFields, invitedIn } from "korvessa-api/api/meetings/methods/given-fields";
import { getPeopleRoles } from "korvessa-api/api/meetings/methods/helpers";
import { creatable, scoped } from "korvessa-api/utils/methods";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { participant } from "korvessa-api/utils/methods/participant";
import { step } from "korvessa-api/utils/methods/step";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { type Fields, isFields } from "korvessa-platform/ejson";
import createSchema from "korvessa-schema/api/meetings/create";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";

const docOf = ({ doc }: Readonly<Fields>): Readonly<Fields> => (isFields(doc) ? doc : {});

/** Where members can meet by video, a private meeting is one, unless its maker says otherwise. */
const byVideo = step((call, argument, next) => {
  // Without a community, or with the feature off, no defaults are added.
  const community = collectionHere(COLLECTIONS_NAMES.COMMUNITIES).findOne(call.communityId);
  const isByVideo = community?.isSomeFeatureEnabled(COMMUNITY_FEATURES.MEETINGS_ZEMLO);
  const video = isByVideo ? { enabledForZEMLO: true, _updatingZemloData: true } : {};
  // The caller's fields are spread last, so an explicit false for video wins over the default of
  // true.
  return next?.({ ...argument, doc: { ...video, ...docOf(argument) } });
});

const invitation = step((call, argument, next) => {
  const doc = docOf(argument);
  const recipientsIds = invitedIn(doc) ?? [];
  // Has to come before the roles are worked out, so that nobody is given a role in a meeting they
  // may not be invited to.
  requireMayInvite(call, recipientsIds);
  // No meeting id is passed, so recipients start as unresponded and the caller as requestor, even
  // if they list themselves.
  const _peopleRoles = getPeopleRoles({ ...participant(call), recipientsIds });
  return next?.({ ...argument, doc: { _peopleRoles, ...givenFields(call, doc) } });
});

/** Asks people to a private meeting. Answers its id. */
export const meetingCreate = new ValidatedMethod<DocumentOf<typeof createSchema>, string>({
  name: "meetings/meetings#create",
  schema: createSchema,
  authorizable: { loggedInOnly: true },
  mixins: [
    creatable(COLLECTIONS_NAMES.MEETINGS, { attributes: { isPrivate: true } }),
    byVideo,
    invitation,
    scoped,
  ],
});
