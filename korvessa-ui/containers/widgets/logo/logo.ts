/*
 * Hands the view the address of the community's logo as `imageUrl`, if there is one.
 */
import LogoView from "korvessa-ui/components/widgets/logo/logo";
import { withLogo } from "korvessa-ui/containers/widgets/helpers/logo-data";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { compose } from "korvessa-ui/util/compose/composer";

export default compose(widget("Logo"), withLogo("imageUrl", "logoTrackerMapper"))(LogoView);
