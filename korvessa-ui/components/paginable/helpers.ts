import type { TableHandlers } from "korvessa-ui/composers/redux-table/redux-table";

type Scanned = Readonly<Partial<Pick<TableHandlers, "onScan">>>;

/** The pages of a list of messages: the list's own state opens the next one. */
export const paginableConfigForMessagesList = {
  itemsPropName: "messages",
  totalPropName: "filterCount",
  onLoadMore: ({ onScan }: Scanned, { skip }: Readonly<{ skip: number }>): void => onScan?.({ skip }),
} as const;
