/*
 * Draws the answers to a line without offering a further reply in their headers.
 */
import { Lines } from "korvessa-ui/components/messages/chat/lines";
import { isEqual } from "korvessa-vendor/lodash";
import { memo } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";

type Props = ComponentProps<typeof Lines>;

/**
 * Messages are compared by content, so a new array with equal lines draws nothing. A change in
 * another prop alone, such as a callback, is not drawn either.
 */
const isSame = (previous: Props, next: Props): boolean =>
  previous.isLoading === next.isLoading && isEqual(previous.messages, next.messages);

/** What was answered to a line of a chat. */
export const MemoizedChatReplies = memo(
  (props: Props) => <Lines {...props} isHeaderReplyEnabled={false} />,
  isSame,
);
