/*
 * Describes a record that holds both the order for a build and its outcome. The two platform
 * switches, the build type and the status are required and have no default here, so whoever
 * creates the record has to supply them. Addresses, times and logs are optional, which lets a
 * record exist before there is any result.
 */
import { schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import { date, flag, text } from "korvessa-schema/types/optional";
import removable from "korvessa-schema/types/removable";
import timestamps from "korvessa-schema/types/timestamps";
import { BUILD_TYPE } from "korvessa-utilities/constants/native-apps/build-type";
import { NATIVE_BUILD_STATUS } from "korvessa-utilities/constants/native-apps/native-build-status";
import { valuesOf } from "korvessa-utilities/constants/table";

/**
 * Shared by the three logs. The type of an element stands under the matching `.$` key, so another
 * log needs both entries.
 */
const lines = { type: Array, optional: true } as const;

/** One production of a community's phone apps: what to build, and what came of it. */
const nativeBuildSchema = schema(
  {
    buildIosApp: Boolean,
    buildAndroidApp: Boolean,
    buildType: { type: String, allowedValues: valuesOf(BUILD_TYPE) },
    versionNumber: text,
    iosBuildNumber: text,
    androidBuildNumber: text,
    renewProvisioningProfile: flag,
    /** Also an Android package that can be installed without the store. */
    generateApk: flag,
    releaseIosAppImmediately: flag,
    releaseNotes: text,
    status: { type: String, allowedValues: valuesOf(NATIVE_BUILD_STATUS) },
    iosAppUrl: text,
    androidAppUrl: text,
    ranAt: date,
    completedAt: date,
    buildLogs: lines,
    "buildLogs.$": String,
    iosBuildLogs: lines,
    "iosBuildLogs.$": String,
    androidBuildLogs: lines,
    "androidBuildLogs.$": String,
  },
  "administrators",
)
  .extend(communityOwned())
  .extend(timestamps)
  .extend(removable);

export default nativeBuildSchema;
