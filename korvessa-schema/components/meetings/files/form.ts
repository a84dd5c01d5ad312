/*
 * Takes over the stored file schema whole, except for the community.
 */
import fileSchema from "korvessa-schema/models/file";

const meetingFileForm = fileSchema.omit("communityId");

export default meetingFileForm;
