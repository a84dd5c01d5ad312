type Listed = Readonly<{ parentId?: unknown; messageId?: unknown; sortBy?: unknown }>;

const OLDEST_FIRST = [{ field: "createdAt", order: 1 }];

const chosen = ({ sortBy }: Listed): readonly unknown[] => (Array.isArray(sortBy) ? sortBy : []);

/** Posts begin with those that are pinned, replies with the oldest. */
export const pinnedFirst = (props: Listed): object => ({
  sortBy: props.parentId ? OLDEST_FIRST : [{ field: "isPinned", order: -1 }, ...chosen(props)],
});

/** Conversations stand as the reader wants them, the messages of one begin with the oldest. */
export const conversationsAsChosen = (props: Listed): object => ({
  sortBy: props.messageId ? OLDEST_FIRST : chosen(props),
});
