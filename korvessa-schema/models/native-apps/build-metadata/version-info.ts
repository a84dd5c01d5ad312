import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";

/** Which versions the stores offer ("live"), and which are being prepared there ("edit"). */
const versionInfoSchema = schema({
  iosLiveVersionNumber: text,
  iosLiveBuildNumber: text,
  iosEditVersionNumber: text,
  iosEditBuildNumber: text,
  androidLiveVersionNumber: text,
});

export default versionInfoSchema;
