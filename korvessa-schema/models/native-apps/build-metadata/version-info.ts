import { schema } from "korvessa-schema/schema";

const text = { type: String, optional: true } as const;

/** Which versions the stores offer ("live"), and which are being prepared there ("edit"). */
const versionInfoSchema = schema({
  iosLiveVersionNumber: text,
  iosLiveBuildNumber: text,
  iosEditVersionNumber: text,
  iosEditBuildNumber: text,
  androidLiveVersionNumber: text,
});

export default versionInfoSchema;
