import { password } from "korvessa-schema/components/accounts/password";
import { schema } from "korvessa-platform/schema/schema";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";

/** What a new user signs in with. */
const newAccountSchema = schema({ email: { type: String, regEx: RegEx.Email }, password });

export default newAccountSchema;
