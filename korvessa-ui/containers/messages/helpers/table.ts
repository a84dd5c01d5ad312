import reduxTable from "korvessa-ui/composers/redux-table";

/** Pinned posts first, then those in which somebody has written last. */
export const defaultSortOptions = [
  { field: "isPinned", order: -1 },
  { field: "lastActivityAt", order: -1 },
] as const;

type Open = Readonly<{ messageId?: string | undefined }>;

/** Another conversation begins at its start. */
export const isOtherMessage = (props: Open, next: Open): boolean => props.messageId !== next.messageId;

type Options<Needed> = Readonly<{
  limit: number;
  getName: (props: Needed) => string;
  shouldResetSkip?: (props: Needed, next: Needed) => boolean;
}>;

/** Keeps the page, order and search of a list of messages. */
export const messagesTable = <Needed extends object = object>({ limit, ...options }: Options<Needed>) =>
  reduxTable({ ...options, defaults: { limit, sortBy: defaultSortOptions } });
