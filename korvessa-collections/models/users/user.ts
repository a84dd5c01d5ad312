import { recordOf } from "korvessa-collections/models/record";
import userSchema from "korvessa-schema/models/users/user";

/** Somebody who can sign in. */
export default class User extends recordOf(userSchema) {}
