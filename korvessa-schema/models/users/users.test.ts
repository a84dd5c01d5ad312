/*
 * Checks the schemas of users, administrators and reset tokens. The first test works on a stored
 * user, whose password is set and checked by the platform's functions; the second only validates
 * documents.
 */
import { hashPassword } from "korvessa-platform/accounts/passwords";
import { checkPassword, createUser, setPassword } from "korvessa-platform/accounts/users";
import { testStore } from "korvessa-platform/store/testing";
import { readableFields } from "korvessa-platform/schema/readers";
import type { Schema } from "korvessa-platform/schema/schema";
import { SchemaCollection } from "korvessa-schema/schema-collection";
import { refusalOf } from "korvessa-platform/schema/testing";
import { expect, test } from "vitest";
import adminSchema from "./admin";
import passwordResetTokenSchema from "./password-reset-token";
import userSchema from "./user";

const ID = "aaaaaaaaaaaaaaaaa";

test("the accounts of the platform are users whose passwords no reader gets", async () => {
  testStore();
  const users = new SchemaCollection("users");
  users.attachSchema(userSchema);
  const id = createUser({ email: "Ada@Example.org", accountId: ID }, await hashPassword("right"));
  expect(users.findOne(id)).toMatchObject({ emails: [{ address: "ada@example.org", verified: false }] });
  // The update gives a single `email`, yet the stored list `emails` must change, again in lower
  // case.
  users.update(id, { $set: { email: { address: "Eva@Example.org" } } });
  expect(users.findOne(id)).toMatchObject({ emails: [{ address: "eva@example.org" }] });
  await setPassword(id, "other");
  // A wrong password gives an Error as the result instead of throwing it; a right one gives
  // undefined.
  expect(await checkPassword(id, "right")).toBeInstanceOf(Error);
  expect(await checkPassword(id, "other")).toBeUndefined();

  const fields = readableFields(userSchema, "administrators");
  expect(fields).toEqual({ services: 0, loginQrCode: 0, loginQrCodeExpiresAt: 0 });
  // Failed sign-ins are open to administrators and must stay in, while the password's hash must be
  // gone.
  const read = JSON.stringify(users.findOne(id, fields && { fields }));
  expect(read).toContain("failedLoginAttempts");
  expect(read).not.toContain("scrypt");
  // No selection of fields comes back when the schema as a whole is closed to the group.
  expect(readableFields(userSchema, "members")).toBeUndefined();
  expect(readableFields(passwordResetTokenSchema, "administrators")).toBeUndefined();
});

// Refusals read `field: error`, joined by commas; a fault in a list carries its index, as in
// `emails.0.address`.
test.each<[Schema<object>, object, string]>([
  [userSchema, {}, "accountId: required"],
  [adminSchema, {}, ""],
  [userSchema, { accountId: ID, emails: [{ address: "ada" }] }, "emails.0.address: regEx"],
  [passwordResetTokenSchema, {}, "userId: required, token: required, communityId: required"],
])("%# users belong to an account, administrators need not", (described, given, refusal) => {
  expect(refusalOf(described, given)).toBe(refusal);
});
