/*
 * Builds the arguments for creating a want-to-meet request from its form.
 */
import wantToMeetForm from "korvessa-schema/components/meetings/want-to-meet/form";
import { methodCreate } from "korvessa-schema/types/helpers";

const create = methodCreate(wantToMeetForm);

export default create;
