/*
 * Splits the messages of a forum by level. On level 0 the props pass through the count, the choice
 * of limit and skip, the search and the paging, in that order, since each step reads what earlier
 * ones added. On other levels nothing is subscribed to: the replies are read from the local
 * collection, which the search for the posts has filled. Both ways hand over messages, limit and
 * skip, so a list can be drawn alike on each level.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { paginableConfigForMessagesList } from "korvessa-ui/components/paginable/helpers";
import urlEncodable from "korvessa-ui/components/shared/tables/url-encodable/url-encodable";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import bySearchData from "korvessa-ui/containers/helpers/by-search-data";
import type { SearchAdded } from "korvessa-ui/containers/helpers/search-options";
import type { CommunityProps, FromProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import countsBySearchData from "korvessa-ui/containers/helpers/counts/by-search-data";
import type { ListProps } from "korvessa-ui/containers/helpers/list-terms";
import { pinnedFirst } from "korvessa-ui/containers/helpers/messages/sorting";
import { withLastTypedAt } from "korvessa-ui/containers/helpers/messages/with-last-typed-at";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { branch } from "korvessa-vendor/composers";
import { pick } from "korvessa-vendor/lodash";

const { MESSAGES, MESSAGES_SEARCH } = COLLECTIONS_NAMES;

type Board = CommunityProps &
  ListProps &
  Readonly<{
    forumId?: string | undefined;
    forum?: Readonly<{ isPrivate?: boolean | null | undefined }> | null | undefined;
    /** The post that the page shows, on whichever page of the list it is. */
    messageId?: string | undefined;
    parentId?: string | undefined;
    personId?: string | undefined;
    lastTypedAt?: unknown;
    /** Posts are on level 0, what replies to them on the next. */
    level?: number | undefined;
    /**
     * When it is left out, the level decides; setting it to true on level 0 asks for all replies
     * through the search instead of the local collection.
     */
    isRepliesLevel?: boolean | undefined;
  }>;

/**
 * Terms for both the count and the search. A forum that is not there yet, or has no isPrivate,
 * counts as public. The messageId becomes ids only without a parentId: among replies it would name
 * a post that is not one of them.
 */
export const getDefaultTermsMessagesByForumId = (props: Board): object => ({
  ...pick(props, ["communityId", "forumId", "lastTypedAt", "parentId", "personId"]),
  isPrivate: props.forum?.isPrivate ?? false,
  ...(props.messageId && !props.parentId && { ids: [props.messageId] }),
});

/**
 * Handed to the count and the search alike, so that neither stays behind when the forum, the
 * parent or the post shown changes.
 */
export const additionalPropsToWatchByForumId = ["forumId", "parentId", "messageId"] as const;

/**
 * Ascending, so replies read from the oldest to the latest.
 */
export const SORT_WHEN_PARENT_IS_PRESENT = { createdAt: 1 } as const;

/** Replies come all at once. */
const allReplies = adds(
  "allReplies",
  ({
    level = 0,
    isRepliesLevel = level > 0,
    filterCount,
    limit,
    skip,
  }: Board & Readonly<{ filterCount: number }>): Pick<ListProps, "limit" | "skip"> =>
    isRepliesLevel ? { limit: filterCount, skip: 0 } : { limit, skip },
);

type Options = Readonly<{ shouldUnsubscribeOnChangeFilter?: FromProps<Board, boolean> }>;

/**
 * The count has to come before allReplies, which uses filterCount as the limit, and allReplies
 * before the search, which takes that limit. With a limit of 1, two replies and isRepliesLevel
 * set, the search is given limit 2 and skip 0.
 */
const posts = ({ shouldUnsubscribeOnChangeFilter }: Options) =>
  compose(
    urlEncodable({ callerName: "threadedMessageList" }),
    countsBySearchData({
      collection: MESSAGES,
      filterType: "forumId",
      getDefaultTerms: getDefaultTermsMessagesByForumId,
      additionalPropsToWatch: additionalPropsToWatchByForumId,
    }),
    allReplies,
    bySearchData({
      collection: MESSAGES,
      propName: "messages",
      publicationName: "messages/messages#byForumV2",
      searchCollection: MESSAGES_SEARCH,
      filterType: "forumId",
      shouldBlock: false,
      unsubscribeOnChangeFilter: true,
      shouldUnsubscribeOnChangeFilter,
      getDefaultTerms: getDefaultTermsMessagesByForumId,
      getOverrideTerms: pinnedFirst,
      termsToOmitForFilterId: ["lastTypedAt"],
      additionalPropsToWatch: additionalPropsToWatchByForumId,
    })(),
    paginable(paginableConfigForMessagesList),
  );

type Replies = Readonly<{ messages: RecordIn<typeof MESSAGES>[]; limit: number; skip: number }>;

/** They have come with the posts. */
const replies = composeWithTracker(
  ({ forumId, forum, parentId, communityId, personId }: Board, onData: OnData<Replies>) => {
    // Without a forum or a community an empty list is handed over at once, so the component is not
    // kept waiting.
    if (!forumId || !communityId) return onData(null, { messages: [], limit: 0, skip: 0 });
    // A forum whose isPrivate is null or not known leaves the term undefined here, whereas the
    // terms for posts make it false.
    const terms = { parentId, communityId, forumId, isPrivate: forum?.isPrivate ?? undefined, personId };
    const found = getCollection(MESSAGES).findBy("forumId", terms, { sort: SORT_WHEN_PARENT_IS_PRESENT });
    const messages = found.fetch();
    // The limit equals what was found, so two replies give limit 2 and skip 0, and none give 0.
    onData(null, { messages, limit: messages.length, skip: 0 });
  },
  {},
  { composerName: "messagesFromParentTrackerMapper" },
);

type Added = SearchAdded<typeof MESSAGES, "messages"> &
  Readonly<{
    lastTypedAt: unknown;
    updateLastTypedAt: (lastTypedAt: unknown) => void;
    limit?: number | undefined;
    skip?: number | undefined;
    filterCount?: number;
    /** Only posts have pages. */
    PaginableManager?: Manager;
  }>;

/** Brings the posts of a forum by pages; below them, what replies to the message of the level above. */
export function messagesByForumId(options?: Options): Composer<Added, Board>;
export function messagesByForumId(options: Options = {}) {
  // A missing level is treated as replies, so a page that wants posts has to pass level 0.
  const isPosts = ({ level }: Board): boolean => level !== undefined && level < 1;
  return compose(withLastTypedAt, branch(isPosts, posts(options), replies));
}
