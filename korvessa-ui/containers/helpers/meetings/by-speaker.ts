/*
 * Finds a speaker's meetings by way of their roles: first the community's roles that count as more
 * than listening, then the speaker's memberships with such a role, then the public meetings that
 * these name. All three steps read the browser's collections, so they come after the subscription
 * has loaded. Two people can be involved, the speaker and the person in `personId`, and the server
 * is told of both.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { LISTED_MEETING_FIELDS } from "korvessa-collections/models/meetings/listed-fields";
import type { May, Props } from "korvessa-ui/containers/helpers/container";
import type { MeetingsAdded, SortedMeetings } from "korvessa-ui/containers/helpers/meetings/by-organization";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

/**
 * Left out, the name is "personId", and then speaker and `personId` are the same person.
 */
type Options<Prop> = Readonly<{
  /** The property that holds the speaker's id. */
  speakerPropName?: Prop;
}>;

/** Brings the public meetings in which somebody is more than a listener, those inside other ones too. */
export function meetingsBySpeaker<const Prop extends string = "personId">(
  options?: Options<Prop>,
): Composer<MeetingsAdded, SortedMeetings & May<Prop | "personId">>;
export function meetingsBySpeaker({ speakerPropName = "personId" }: Options<string> = {}) {
  return composeWithTracker(
    (props: SortedMeetings & Props, onData: OnData<MeetingsAdded>) => {
      const { communityId, personId, sortBy = [] } = props;
      // With `speakerPropName` "speakerId", and props `speakerId` "s" and `personId` "p", the
      // server is asked for speaker "s" and person "p", while the memberships below are those of
      // "s" alone.
      const speakerPersonId = textOf(props, speakerPropName);
      if (!communityId) return;
      const asked = { speakerPersonId, communityId, personId };
      // Reading earlier could find roles without memberships or the other way round, and so give
      // too short a list.
      if (subscribe("meetings/meetings#bySpeaker", asked).isLoading()) return;
      // The role of a mere attendee is left out by its key, and the search asks for roles with
      // `hideOnDetails` false.
      const rolesIds = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES)
        .findBy("community", { communityId, excludeKeys: [ROLES_KEYS.ATTENDEE], hideOnDetails: false })
        .map(({ _id }) => _id);
      // One matching role is enough: somebody who is both attendee and chair of a meeting is found
      // through the role of chair. Memberships without a meeting id are dropped.
      const includeIds = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS)
        .find({ personId: speakerPersonId, communityId, rolesIds: { $in: rolesIds } })
        .fetch()
        .flatMap(({ meetingId }) => meetingId ?? []);
      // The ids say which meetings are meant, and `isPrivate: false` keeps private ones out even
      // if the speaker has a role there. `sortBy` is passed only when it names an order.
      const terms = {
        includeIds,
        isPrivate: false,
        withChildren: true,
        communityId,
        ...(sortBy.length > 0 && { sortBy: [...sortBy] }),
      };
      const options = { fields: LISTED_MEETING_FIELDS };
      onData(null, {
        meetings: getCollection(COLLECTIONS_NAMES.MEETINGS).findBy("search", terms, options).fetch(),
      });
    },
    { propsToWatch: [speakerPropName, "personId", "communityId", "sortBy"] },
  );
}
