import { WallIoWidget } from "korvessa-ui/components/widgets/wall-io";
import { widget } from "korvessa-ui/containers/widgets/widget";

/** Posts from many networks. */
export default widget("WallIo")(WallIoWidget);
