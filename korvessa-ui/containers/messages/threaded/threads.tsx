/*
 * Draws one level of a threaded board: the posts at level 0, the replies to one message below
 * that. `threadsData` brings the person, the community and the messages, and stops where the forum
 * is unknown. `Level` puts the loaders for further pages around the posts, and `Content` chooses
 * between the list, a loader and a notice. `isSame` decides when a level is drawn again.
 */
import { Threads as ThreadsView } from "korvessa-ui/components/messages/threaded/threads";
import { NoTopics } from "korvessa-ui/components/messages/no-topics";
import type { BoardProps, Message } from "korvessa-ui/components/messages/types";
import { Loading } from "korvessa-ui/components/shared/loading";
import { ButtonLoader } from "korvessa-ui/components/shared/tables/grouped/button-loader";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import { List } from "korvessa-ui/containers/messages/helpers/list";
import { isEqual } from "korvessa-vendor/lodash";
import { memo } from "korvessa-vendor/react";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { messagesByForumId } from "korvessa-ui/containers/helpers/messages/by-forum-id-v2";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { compose } from "korvessa-ui/util/compose/composer";
import type { ComponentType } from "korvessa-vendor/react";

type Place = Readonly<{ forumId?: string | undefined }>;

function whereForumIsKnown(): Composer<object, Place>;
function whereForumIsKnown() {
  // Without a `forumId` nothing below this step is mounted, so no messages are asked for.
  return (View: ComponentType<Place>): ComponentType<Place> =>
    (props: Place) =>
      props.forumId ? <View {...props} /> : null;
}

/** Brings one level of a board: the posts by pages, or what replies to one of them. */
export const threadsData = compose(
  currentPersonAware(),
  communityAware(),
  whereForumIsKnown(),
  messagesByForumId({
    // `isRepliesLevel` follows from `level` unless it is given: level 0 yields true here, level 1
    // false. Its default reads `level`, so it has to come second.
    shouldUnsubscribeOnChangeFilter: ({ level = 0, isRepliesLevel = level > 0 }) => !isRepliesLevel,
  }),
);

type Props = BoardProps &
  Readonly<{
    /**
     * 0 for the posts, 1 and more for replies.
     */
    level: number;
    messages?: readonly Message[] | undefined;
    isLoading?: boolean | undefined;
    searchBy?: readonly unknown[] | undefined;
    /** The post to which a link has led. It stands before the others. */
    messageId?: string | undefined;
    /** Only posts have pages. */
    PaginableManager?: Manager | undefined;
  }>;

/**
 * The order of the checks matters. Messages that are there stay in sight while more are loading.
 * The linked post counts in the length and is taken out only afterwards, so a forum that holds
 * nothing else does not claim to have no topics.
 */
function Content({ messages = [], isLoading, searchBy, messageId, ...board }: Props) {
  if (messages.length > 0)
    return <ThreadsView {...board} messages={messages.filter(({ _id }) => _id !== messageId)} />;
  if (isLoading) return <Loading />;
  // A post without replies is nothing to report; the notice is for the board as a whole.
  if (board.level > 0) return null;
  return <NoTopics isSearching={Boolean(searchBy?.length)} className="m-temp" styleName={board.styleName} />;
}

/**
 * `PaginableManager` is taken out here so that it does not travel on to the content. Replies are
 * returned bare even if a manager is given.
 */
function Level({ PaginableManager, ...props }: Props) {
  const content = <Content {...props} />;
  if (!PaginableManager || props.level > 0) return content;
  const { List: Listed, LoaderTop, LoaderBottom } = PaginableManager;
  return (
    <Listed component={List}>
      <LoaderTop key="loader-top" component={ButtonLoader} loading={props.isLoading} />
      {content}
      <LoaderBottom key="loader-bottom" component={ButtonLoader} loading={props.isLoading} />
    </Listed>
  );
}

/**
 * True means that the level is not drawn again. Only these five props count, so a prop whose
 * change alone must show has to be added here. The messages are compared by content, because a new
 * array with the same messages is no reason to draw.
 */
const isSame = (previous: Props, next: Props): boolean =>
  previous.isLoading === next.isLoading &&
  // Who reads, and whether they may answer, may be known later than the messages.
  previous.personId === next.personId &&
  previous.messageId === next.messageId &&
  previous.mayWrite === next.mayWrite &&
  isEqual(previous.messages, next.messages);

/** One level of a board, with those below it. */
export const Threads = threadsData(memo(Level, isSame));
