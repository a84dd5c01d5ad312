import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";
import { secret } from "korvessa-schema/utils/secret";

/** For those who review the app for a store: an account to try it with, and whom to ask. */
const reviewInfoSchema = schema({
  signInRequired: { type: Boolean, optional: true },
  userName: text,
  password: { ...text, ...secret() },
  contactPerson: text,
  contactPhone: text,
  contactEmail: text,
  notes: text,
});

export default reviewInfoSchema;
