import { table, type ValueOf } from "./table";

export const FORUM_TYPES = table({
  GENERAL: "general",
  INBOX: "inbox",
  MEETING: "meeting",
  TOPIC: "topic",
});
export type ForumType = ValueOf<typeof FORUM_TYPES>;

/** How a messages widget finds its forum; only a linked one names it. */
export const WIDGET_MODES = table({
  INTERPOLATED: "interpolated",
  UNLINKED: "unlinked",
  LINKED: "linked",
});

export const CHAT_CONFIG = table({ maxLevel: 1 });

/** The replies that a thread shows at first, and adds at each step. */
export const DEFAULT_REPLY_SIZE = 2;

/** The root message of a new chat. */
export const getChatRootConfig = (): { body: string } => ({
  body: '<p class="paragraph-node normal-paragraph-node" data-subtype="normal" style="text-align:left">Chat History</p>',
});

export const hasChatForumConfig = (forum: Readonly<{ maxLevel?: number | null }>): boolean =>
  forum.maxLevel === CHAT_CONFIG.maxLevel;

export function getLikeStatus(count: number): string {
  if (count === 0) return "Like";
  return count === 1 ? "1 Like" : `${count} Likes`;
}
