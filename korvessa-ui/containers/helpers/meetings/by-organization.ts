/*
 * Subscribes to the meetings of one organisation, waits for them, and then searches the browser's
 * own collection for those to show. The server and the browser get the same organisation,
 * community and booth setting, while privacy, order and the hiding of ended meetings are settled
 * in the browser's search. The name of the prop with the organisation's id is up to the caller.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { LISTED_MEETING_FIELDS } from "korvessa-collections/models/meetings/listed-fields";
import type { CommunityProps, May, Props, RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Options<Prop> = Readonly<{
  /** The property that holds the organisation's id. */
  organizationPropName?: Prop;
  /**
   * Applies to the search in the browser only; the subscription brings ended meetings in either
   * case.
   */
  hideEndedMeetings?: boolean;
  /** Only the booths of trade shows; they are left out otherwise. */
  isChildTradeShow?: boolean;
}>;

export type MeetingsAdded = Readonly<{ meetings: RecordIn<"meetings">[] }>;
export type SortedMeetings = CommunityProps & Readonly<{ sortBy?: readonly Sort[] | undefined }>;

/** Brings an organisation's public meetings. */
export function meetingsByOrganizationId<const Prop extends string = "organizationId">(
  options?: Options<Prop>,
): Composer<MeetingsAdded, SortedMeetings & May<Prop>>;
export function meetingsByOrganizationId({
  organizationPropName = "organizationId",
  hideEndedMeetings,
  isChildTradeShow,
}: Options<string> = {}) {
  return composeWithTracker(
    (props: SortedMeetings & Props, onData: OnData<MeetingsAdded>) => {
      const { communityId, sortBy = [] } = props;
      // Nothing is given here, not even an empty list, so the view cannot take a missing community
      // for an organisation without meetings.
      if (!communityId) return;
      // With `organizationPropName` "hostId" the id is read from `props.hostId`. The same name
      // stands in `propsToWatch` below, and the two must stay alike for a change of the id to be
      // noticed.
      const organizationId = textOf(props, organizationPropName);
      const asked = { organizationId, communityId, isChildTradeShow };
      // What has ended leaves the list as time goes by, without another question to the server.
      const subscription = subscribe("meetings/meetings#byOrganization", {
        ...asked,
        hideEndedMeetings: false,
      });
      if (subscription.isLoading()) return;
      // `hideEndedMeetings` comes after `asked` with the caller's own value. An empty `sortBy`
      // leaves the key out altogether, since spreading `false` adds nothing; otherwise a copy is
      // passed, as the prop is readonly.
      const terms = {
        ...asked,
        ...(sortBy.length > 0 && { sortBy: [...sortBy] }),
        isPrivate: false,
        hideEndedMeetings,
      };
      const options = { fields: LISTED_MEETING_FIELDS };
      onData(null, {
        meetings: getCollection(COLLECTIONS_NAMES.MEETINGS).findBy("search", terms, options).fetch(),
      });
    },
    { propsToWatch: [organizationPropName, "communityId", "sortBy"] },
  );
}
