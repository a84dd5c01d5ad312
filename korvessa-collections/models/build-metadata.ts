import { getCollection } from "korvessa-platform/collection/registry";
import type Image from "korvessa-collections/models/image";
import { collectedRecordOf } from "korvessa-collections/models/record";
import buildMetadataSchema from "korvessa-schema/models/native-apps/build-metadata/build-metadata";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** How a community's own phone app looks in the stores. */
export class BuildMetadata extends collectedRecordOf(buildMetadataSchema) {
  getAppleTeamId(): string | null {
    return this.appleAccountInfo?.developerTeamId ?? null;
  }

  getAppIconImage(): Image | null {
    return getCollection(COLLECTIONS_NAMES.IMAGES).findOne(this.appIconId) ?? null;
  }

  /** What the phone shows while the app starts. */
  getNativeScreenImage(): Image | null {
    return getCollection(COLLECTIONS_NAMES.IMAGES).findOne(this.splashScreenId) ?? null;
  }
}
