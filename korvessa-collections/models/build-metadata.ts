import { collectedRecordOf } from "korvessa-collections/models/record";
import buildMetadataSchema from "korvessa-schema/models/native-apps/build-metadata/build-metadata";

/** How a community's own phone app looks in the stores. */
export class BuildMetadata extends collectedRecordOf(buildMetadataSchema) {}
