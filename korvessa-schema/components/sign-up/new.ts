import { password } from "korvessa-schema/components/accounts/password";
import { schema } from "korvessa-platform/schema/schema";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";

/** No mail reaches a longer one. */
const LONGEST_ADDRESS = 254;

/** What a new user signs in with. */
const newAccountSchema = schema({
  email: { type: String, regEx: RegEx.Email, max: LONGEST_ADDRESS },
  password,
});

export default newAccountSchema;
