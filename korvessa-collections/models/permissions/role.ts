import { recordOf } from "korvessa-collections/models/record";
import roleSchema from "korvessa-schema/models/permissions/role";

/** A name by which permissions speak of people or things. */
export default class PermissionRole extends recordOf(roleSchema) {}
