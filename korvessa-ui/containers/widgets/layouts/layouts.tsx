import LayoutsView from "korvessa-ui/components/widgets/layouts/layouts";
import { markup } from "korvessa-ui/composers/markup/markup";
import { withErrorCatcher } from "korvessa-ui/composers/with-error-catcher/with-error-catcher";
import { widgetTarget } from "korvessa-ui/containers/widgets/widget";
import { compose } from "korvessa-ui/util/compose/composer";

/** The root of a page's widgets. It has no style of its own: that of the whole community is its page's. */
export default compose(withErrorCatcher(), markup(), widgetTarget())(LayoutsView);
