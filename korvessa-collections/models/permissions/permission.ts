import { recordOf } from "korvessa-collections/models/record";
import permissionSchema from "korvessa-schema/models/permissions/permission";

/** A rule: who may, or may not, do what with what. */
export default class Permission extends recordOf(permissionSchema) {}
