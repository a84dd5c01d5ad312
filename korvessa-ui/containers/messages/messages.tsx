/*
 * Draws the message board of a page, or nothing where the community has no discussions or no forum
 * is found. `messagesData` is a chain in which each step uses props of those above it: the router
 * and the routing come first, `withPlace` reads the ids from them, and the gate judges by those
 * ids. Only behind the gate are the person, the forum and the layout sought. `Messages` then picks
 * the component for the layout from `LAYOUTS` and hands it the remaining props.
 */
import type { BoardProps } from "korvessa-ui/components/messages/types";
import { Loading } from "korvessa-ui/components/shared/loading";
import { mapActions } from "korvessa-ui/components/shared/messages/actions";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import forumsByOwner from "korvessa-ui/containers/helpers/messages/forums/by-owner-data";
import { ChatMessages } from "korvessa-ui/containers/messages/chat";
import { FlatMessages } from "korvessa-ui/containers/messages/flat";
import { findLayout } from "korvessa-ui/containers/messages/helpers/layout";
import type { Layout } from "korvessa-ui/containers/messages/helpers/layout";
import { IndexedMessages } from "korvessa-ui/containers/messages/indexed";
import { ThreadedMessages } from "korvessa-ui/containers/messages/threaded";
import type { Community } from "korvessa-ui/contexts/community";
import type { StoreState } from "korvessa-ui/store-state";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { textOf } from "korvessa-utilities/common/operation";
import { stringToObject } from "korvessa-utilities/common/url/query-string-helper";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { WIDGET_MODES } from "korvessa-utilities/constants/messages";
import { createElement } from "korvessa-vendor/react";
import type { ComponentType, JSXElementConstructor } from "korvessa-vendor/react";

/**
 * What `withPlace` reads. The router and the routing must already be among the props, so their
 * steps stand above it in the chain.
 */
type OnPage = Readonly<{
  appRouter: AppRouter;
  routing: StoreState["routing"];
  page?: Readonly<{ systemPageType?: string | null | undefined }> | null | undefined;
}>;

/** The address names the message that is open: in its path, or behind it. */
const withPlace = adds("withPlace", ({ appRouter, routing, page }: OnPage) => {
  // The path wins over what stands behind it. With `/people#/?messageId=m1` the path holds no
  // `messageId`, so `m1` is taken from the routing.
  const { meetingId, organizationId, messageId, recipientId } = appRouter.getPathParams();
  return {
    meetingId,
    organizationId,
    recipientId,
    messageId: messageId || textOf(stringToObject(routing), "messageId"),
    isSystemPage: Boolean(page?.systemPageType),
  };
});

/**
 * The ids come from `withPlace`, the community from `communityAware`, and the mode from whoever
 * places the board.
 */
type Gate = Readonly<{
  community: Community;
  forumMode?: string | undefined;
  meetingId?: string | undefined;
  organizationId?: string | undefined;
}>;

/**
 * Two checks that both have to pass. The one for meetings concerns only an interpolated board with
 * a meeting in its address, so an unlinked board on the same page gets past it. The one for
 * organisations holds in every mode as soon as the address has an `organizationId`. With neither
 * id the board is open.
 */
function isOpen({ community, forumMode, meetingId, organizationId }: Gate): boolean {
  const { MEETINGS_MESSAGES, ORGANIZATION_MESSAGES } = COMMUNITY_FEATURES;
  const isOfMeeting = forumMode === WIDGET_MODES.INTERPOLATED && meetingId;
  if (isOfMeeting && !community.isSomeFeatureEnabled(MEETINGS_MESSAGES.value)) return false;
  return !organizationId || community.isSomeFeatureEnabled(ORGANIZATION_MESSAGES.value);
}

/** Draws nothing where the community does not want discussions. */
function whereMessagesAreOpen(): Composer<object, Gate>;
function whereMessagesAreOpen() {
  // Where the gate is closed, the wrapped view is not mounted, so the steps below it in the chain
  // do not run and no forum is sought.
  return (View: ComponentType<Gate>): ComponentType<Gate> =>
    (props: Gate) =>
      isOpen(props) ? <View {...props} /> : null;
}

/**
 * Each field may be absent: the forum can still be on its way, or there may be none.
 */
type Found = Readonly<{
  forum?: RecordIn<"messages-forums"> | undefined;
  forumId?: string | undefined;
  forumMode?: string | undefined;
  meetingId?: string | undefined;
  organizationId?: string | undefined;
}>;

/** Threads go as deep as this where a forum does not say it. */
const USUAL_LEVEL = 2;

/** Brings a page its forum, what members may do there, and how its messages are laid out. */
export const messagesData = compose(
  communityAware({ callerName: "Messages" }),
  withAppRouter(),
  withReduxConnect(({ routing }: StoreState) => ({ routing }), mapActions),
  withPlace,
  whereMessagesAreOpen(),
  currentPersonAware(),
  forumsByOwner(),
  adds("withForum", (props: Found) => {
    const { forum } = props;
    // A `maxLevel` of 0 is kept, since `??` replaces only null and undefined; a forum without one
    // gets 2. A `forumId` given by the caller goes before that of the forum found.
    const found = {
      isPrivate: forum?.isPrivate ?? undefined,
      maxLevel: forum?.maxLevel ?? USUAL_LEVEL,
      forumId: props.forumId || forum?._id,
    };
    // `found` is spread last, so that the layout is chosen by the settled level and `forumId` and
    // not by the raw props.
    return { ...found, layout: findLayout({ ...props, ...found }) };
  }),
);

type Board = BoardProps &
  Readonly<{
    /**
     * Undefined as long as no layout can be chosen, for instance without a forum.
     */
    layout: Layout | undefined;
    /** What stands over the board, and what stands there where its administrators have chosen nothing. */
    heading?: string | undefined;
    usualHeading?: string | undefined;
    sortBy?: unknown;
    messageId?: string | undefined;
    meetingId?: string | undefined;
    recipientId?: string | undefined;
    isSystemPage: boolean;
    isPrivate?: boolean | undefined;
    /**
     * Tells a forum that is still on its way from one that does not exist: the first shows a
     * loader, the second nothing.
     */
    isForumLoading?: boolean;
    routing: StoreState["routing"];
  }>;

/**
 * The `Record` over `Layout` makes the compiler ask for a component here whenever a layout is
 * added.
 */
const LAYOUTS: Readonly<Record<Layout, JSXElementConstructor<Omit<Board, "layout">>>> = {
  flat: FlatMessages,
  indexed: IndexedMessages,
  chat: ChatMessages,
  threaded: ThreadedMessages,
};

/** The message board of a page, laid out as its forum asks for. */
export const Messages = messagesData(({ layout, heading, usualHeading, isForumLoading, ...board }: Board) => {
  // An index can do without a forum, the other layouts cannot. So `indexed` without a `forumId` is
  // drawn, while `flat` without one gives the loader or nothing. Past this line `layout` is a key
  // of `LAYOUTS`.
  if (!layout || (layout !== "indexed" && !board.forumId)) return isForumLoading ? <Loading /> : null;
  // An inbox holds letters, no discussion.
  const title = heading || (layout !== "flat" && usualHeading);
  // An empty `heading` counts as none and gives way to the usual one. For an inbox without a
  // heading `title` is false, and no `h1` is drawn.
  return (
    <>
      {title && <h1 className="board_title">{title}</h1>}
      {createElement(LAYOUTS[layout], board)}
    </>
  );
});

export default Messages;
