/*
 * Loads an open message and its forum, and draws it as the root of a tree of replies. The view is
 * handed the component that draws replies; this draws the same view for each reply and hands
 * itself on, which carries the tree from level to level. Without a message a notice stands in its
 * place.
 */
import { Thread as ThreadView } from "korvessa-ui/components/messages/thread/thread";
import type { ThreadProps } from "korvessa-ui/components/messages/thread/thread";
import type { Message } from "korvessa-ui/components/messages/types";
import { Threads } from "korvessa-ui/containers/messages/indexed/thread/threads";
import { NotFound } from "korvessa-ui/containers/messages/not-found";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { messageById } from "korvessa-ui/containers/helpers/messages/by-id";
import { adds, compose } from "korvessa-ui/util/compose/composer";

/** Brings the thread that is open, and how deep members can reply in it. */
export const threadData = compose(
  currentPersonAware(),
  communityAware(),
  messageById(),
  adds("withForum", ({ message }: Readonly<{ message?: RecordIn<"messages"> | undefined }>) => {
    // As long as there is no message, forum and maxLevel are both undefined.
    const forum = message?.forum();
    return { forum, maxLevel: forum?.maxLevel };
  }),
);

/**
 * The component sets these three itself, so callers may leave out the level, which then is 0.
 */
type Props = Omit<ThreadProps, "message" | "level" | "ThreadsListComponent"> &
  Readonly<{ message?: Message | undefined; level?: number | undefined }>;

/** The thread that is open, with all its replies. */
export const Thread = threadData(({ message, level = 0, ...board }: Props) =>
  message ? (
    <ThreadView {...board} key={message._id} message={message} level={level} ThreadsListComponent={Threads} />
  ) : (
    <NotFound />
  ),
);
