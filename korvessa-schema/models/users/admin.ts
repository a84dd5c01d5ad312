/*
 * Describes administrators with the same parts as users. `services` is the very field of the user
 * schema, so the rule that nobody reads it holds for both, and a change there changes this schema
 * too. Each field written out here is optional.
 */
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { accountOwned, hasEmail } from "korvessa-schema/types/helpers";
import timestamps from "korvessa-schema/types/timestamps";
import { AccountLockoutSchema } from "./account-lockout";
import { services } from "./user";

/** A user who looks after the platform. They need not belong to an account. */
const adminSchema = schema(
  {
    username: { type: String, optional: true },
    profile: { type: Object, blackbox: true, optional: true },
    services,
    isSupervisor: { type: Boolean, optional: true, defaultValue: false },
    supervisorGroup: { type: String, optional: true },
  },
  "owner",
)
  .extend(hasEmail())
  .extend(accountOwned(true))
  .extend(timestamps)
  .extend(AccountLockoutSchema);

export type Admin = DocumentOf<typeof adminSchema>;

export default adminSchema;
