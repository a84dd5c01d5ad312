import { CHAT_CONFIG, WIDGET_MODES } from "korvessa-utilities/constants/messages";

type Board = Readonly<{
  forumMode?: string | undefined;
  meetingId?: string | undefined;
  organizationId?: string | undefined;
  forumId?: string | undefined;
  isPrivate?: boolean | undefined;
  /** How deep members can reply. */
  maxLevel: number;
}>;

export type Layout = "indexed" | "flat" | "chat" | "threaded";

/** How a page shows the messages of its forum; nothing where there is none. */
export function findLayout(board: Board): Layout | undefined {
  const { forumMode, meetingId, organizationId, forumId, isPrivate, maxLevel } = board;
  if (forumMode === WIDGET_MODES.UNLINKED) return "indexed";
  if (!meetingId && !organizationId && !forumId) return undefined;
  if (forumMode !== WIDGET_MODES.INTERPOLATED && isPrivate) return forumId ? "flat" : undefined;
  return maxLevel === CHAT_CONFIG.maxLevel ? "chat" : "threaded";
}
