/*
 * Counts and searches the messages of an inbox with one set of terms, so that the number of pages
 * fits the list. Whether messageId is set decides between the list of conversations and a single
 * one. The composer with lastTypedAt stands first because the terms of both steps read it.
 */
import bySearchData from "korvessa-ui/containers/helpers/by-search-data";
import countsBySearchData from "korvessa-ui/containers/helpers/counts/by-search-data";
import { conversationsAsChosen } from "korvessa-ui/containers/helpers/messages/sorting";
import { withLastTypedAt } from "korvessa-ui/containers/helpers/messages/with-last-typed-at";
import { compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { pick } from "korvessa-vendor/lodash";

const { MESSAGES, MESSAGES_SEARCH } = COLLECTIONS_NAMES;

type Inbox = Readonly<{
  communityId?: string | null | undefined;
  forumId?: string | undefined;
  /** The conversation that is open. */
  messageId?: string | undefined;
  isPrivate?: boolean | undefined;
  personId?: string | null | undefined;
  lastTypedAt?: unknown;
}>;

/**
 * An open conversation is filtered as a post, and without one the whole forum is.
 */
const getFilterType = ({ messageId }: Inbox): string => (messageId ? "postId" : "forumId");

/**
 * The open conversation goes along twice, as messageId and as parentId; in the list of
 * conversations both are undefined.
 */
const getDefaultTerms = (props: Inbox): object => ({
  ...pick(props, ["communityId", "forumId", "messageId", "isPrivate", "personId", "lastTypedAt"]),
  parentId: props.messageId,
});

/**
 * Shared by the count and the search, so that both follow when another conversation is opened.
 */
const additionalPropsToWatch = ["forumId", "messageId"];

/** Brings the conversations of an inbox, or the messages of the one that is open. */
const messagesByFlatForumId = () =>
  compose(
    withLastTypedAt,
    countsBySearchData({ collection: MESSAGES, getFilterType, getDefaultTerms, additionalPropsToWatch }),
    bySearchData({
      collection: MESSAGES,
      propName: "messages",
      publicationName: "messages/messages#byFlatForum",
      searchCollection: MESSAGES_SEARCH,
      getFilterType,
      shouldBlock: false,
      unsubscribeOnChangeFilter: true,
      getDefaultTerms,
      getOverrideTerms: conversationsAsChosen,
      termsToOmitForFilterId: ["lastTypedAt"],
      additionalPropsToWatch,
    })(),
  );

export default messagesByFlatForumId;
