import type { TableHandlers } from "korvessa-ui/composers/redux-table/redux-table";

type Scanned = Readonly<Partial<Pick<TableHandlers, "onScan">>>;

/** The list's own state opens the next page. */
const common = {
  totalPropName: "filterCount",
  onLoadMore: ({ onScan }: Scanned, { skip }: Readonly<{ skip: number }>): void => onScan?.({ skip }),
} as const;

/** The pages of a list of messages. */
export const paginableConfigForMessagesList = { ...common, itemsPropName: "messages" } as const;

/** The pages of a list of people. */
export const paginableConfigForProfilesList = { ...common, itemsPropName: "profiles" } as const;
