import { List } from "korvessa-ui/containers/messages/helpers/list";
import type { ListProps } from "korvessa-ui/containers/messages/helpers/list";

/** The same for the index of a board. */
export const IndexList = (props: ListProps) => <List {...props} className="index_list" />;
