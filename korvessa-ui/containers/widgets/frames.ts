import { provideContainers } from "korvessa-ui/containers/widgets/containers";
import Group from "korvessa-ui/containers/widgets/group/group";
import { GroupColumns } from "korvessa-ui/containers/widgets/group-columns/group-columns";
import Layouts from "korvessa-ui/containers/widgets/layouts/layouts";
import { pageLayouts } from "korvessa-ui/containers/widgets/page-layout/page-layout";
import WIDGETS, { WIDGET_COLUMNS_KIND } from "korvessa-utilities/constants/widgets";

/** What stands around other widgets. It comes with the first page that has widgets; all others come when they are needed. */
provideContainers({
  [WIDGETS.LAYOUTS]: Layouts,
  ...pageLayouts,
  ...Object.fromEntries(WIDGET_COLUMNS_KIND.map((type) => [type, GroupColumns])),
  [WIDGETS.GROUP]: Group,
});
