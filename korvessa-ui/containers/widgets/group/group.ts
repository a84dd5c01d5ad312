import GroupView from "korvessa-ui/components/widgets/group/group";
import { markup } from "korvessa-ui/composers/markup/markup";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { adds, compose } from "korvessa-ui/util/compose/composer";

/** What only the row of columns around the group was given is not for those inside it. */
const forgetRow = adds("forgetRow", () => ({ rootColumns: false, className: undefined }));

export default compose(forgetRow, widget("Group"), markup())(GroupView);
