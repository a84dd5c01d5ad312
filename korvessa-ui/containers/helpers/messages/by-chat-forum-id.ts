import bySearchData from "korvessa-ui/containers/helpers/by-search-data";
import type { SearchOptions } from "korvessa-ui/containers/helpers/search-options";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import countsBySearchData from "korvessa-ui/containers/helpers/counts/by-search-data";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { pick } from "korvessa-vendor/lodash";

const { MESSAGES, MESSAGES_SEARCH } = COLLECTIONS_NAMES;

type Chat = Readonly<{
  communityId?: string | null | undefined;
  forumId?: string | undefined;
  /** The beginning of the chat, to which its lines reply. */
  messageId?: string | undefined;
  isPrivate?: boolean | undefined;
  personId?: string | null | undefined;
}>;

type Options = Omit<SearchOptions<typeof MESSAGES, "messages", never, object, Chat>, "propName">;

const termsFor = (props: Chat): object => ({
  ...pick(props, ["communityId", "forumId", "messageId", "isPrivate", "personId"]),
  shouldFetchAllLevels: true,
});

type Messages = Readonly<{ messages?: readonly RecordIn<typeof MESSAGES>[] | undefined }>;

type Pages = Messages & Readonly<{ filterCount?: number; skip?: number; limit?: number }>;

/**
 * The lines are counted once, and more are written meanwhile: behind full pages there may be another one. A page that
 * turns out to be empty is the last.
 */
const growingCount = adds(
  "growingCount",
  ({ messages = [], filterCount = 0, skip = 0, limit = Infinity }: Pages) => {
    const next = messages.length >= skip + limit ? skip + limit : skip;
    return { filterCount: Math.max(filterCount, messages.length, next && next + 1) };
  },
);

/** Neither the beginning of the chat nor what replies to a line. */
const onlyLines = adds("onlyLines", ({ messages = [] }: Messages) => ({
  messages: messages.filter(({ parentId, postId }) => parentId && parentId === postId),
}));

/** Brings the lines of a chat. */
const messagesByChatForumId = (options: Options = {}) =>
  compose(
    countsBySearchData({
      collection: MESSAGES,
      getFilterType: () => "postId",
      getDefaultTerms: termsFor,
      additionalPropsToWatch: ["forumId", "messageId"],
      reactiveCounts: false,
    }),
    bySearchData({
      searchCollection: MESSAGES_SEARCH,
      getFilterType: () => "postId",
      shouldBlock: false,
      unsubscribeOnChangeFilter: true,
      getDefaultTerms: termsFor,
      additionalPropsToWatch: ["forumId"],
      ...options,
      collection: MESSAGES,
      propName: "messages",
      publicationName: "messages/messages#byChatForum",
    })(),
    growingCount,
    onlyLines,
  );

export default messagesByChatForumId;
