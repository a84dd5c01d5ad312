/*
 * Derives the arguments for adding a meeting file from its form.
 */
import meetingFileForm from "korvessa-schema/components/meetings/files/form";
import { methodCreate } from "korvessa-schema/types/helpers";

const create = methodCreate(meetingFileForm);

export default create;
