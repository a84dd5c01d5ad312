import { schema } from "korvessa-platform/schema/schema";

/** When somebody tried to sign in and failed. */
export const AccountLockoutSchema = schema({
  failedLoginAttempts: { type: Array, optional: true, readers: "administrators" },
  "failedLoginAttempts.$": Date,
});
