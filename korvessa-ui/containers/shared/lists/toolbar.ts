import { Toolbar } from "korvessa-ui/components/shared/lists/toolbar";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { withAppContext } from "korvessa-ui/composers/with-app-context";
import { compose } from "korvessa-ui/util/compose/composer";

/** The toolbar of a list. What the list does not give, the toolbar does not offer. */
export const ListToolbar = compose(communityAware({ callerName: "ListToolbar" }), withAppContext)(Toolbar);

export default ListToolbar;
