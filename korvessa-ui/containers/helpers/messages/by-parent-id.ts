/*
 * Reads the replies to one message from the local collection, and on levels 0 and 1 also counts
 * and subscribes to them. Deeper levels, and props without a level, only read what those
 * subscriptions have brought. The count and the subscription hang on the same test, so a list has
 * a filterCount just where it asks the server itself.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import countsBySearchData from "korvessa-ui/containers/helpers/counts/by-search-data";
import type { ListProps } from "korvessa-ui/containers/helpers/list-terms";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { compose } from "korvessa-ui/util/compose/composer";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { branch } from "korvessa-vendor/composers";
import { pick } from "korvessa-vendor/lodash";

const { MESSAGES } = COLLECTIONS_NAMES;

type Needed = CommunityProps &
  ListProps &
  Readonly<{ parentId?: string | undefined; forumId?: string | undefined; level?: number | undefined }>;

type Replies = Readonly<{ messages: RecordIn<typeof MESSAGES>[] }>;

/**
 * Serves three ends: the terms of the count, part of those of the subscription, and the props
 * whose change runs them again.
 */
const WATCHED = ["parentId", "forumId", "skip"] as const;

/** What replies to the replies has come with these. */
const bringsItsOwn = ({ level }: Needed): boolean => level !== undefined && level < 2;

const counted = countsBySearchData({
  collection: MESSAGES,
  filterType: "parentId",
  getDefaultTerms: (props: Needed) => pick(props, WATCHED),
  additionalPropsToWatch: WATCHED,
});

const replies = composeWithTracker(
  (props: Needed, onData: OnData<Replies>) => {
    const { communityId, parentId } = props;
    // No community means an empty list straight away, and no subscription.
    if (!communityId) return onData(null, { messages: [] });
    if (bringsItsOwn(props))
      subscribe("messages/messages#byParentId", pick(props, ["communityId", "limit", ...WATCHED]));
    // Does not wait for the subscription: what is already here is handed over first, and the list
    // may be empty until the replies arrive.
    const found = getCollection(MESSAGES).findBy("parentId", { parentId, communityId });
    onData(null, { messages: found.fetch() });
  },
  { propsToWatch: WATCHED },
  { composerName: "messagesByParentIdTracker" },
);

/** Brings what replies to a message. */
export function messagesByParentId(): Composer<Replies & Readonly<{ filterCount?: number }>, Needed>;
export function messagesByParentId() {
  return compose(branch(bringsItsOwn, counted), replies);
}
