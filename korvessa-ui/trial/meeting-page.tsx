import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { byIdData } from "korvessa-ui/containers/helpers/meetings";

type Shown = Readonly<{ meeting?: RecordIn<"meetings"> | undefined }>;

/** Its collection comes when the container first asks for it. */
export default byIdData()(({ meeting }: Shown) => <h2>{meeting?.name}</h2>);
