/*
 * Provides example documents and updates for users, administrators and password reset tokens, with
 * the login fields shared by the first two.
 */
import passwordResetTokenSchema from "korvessa-schema/models/users/password-reset-token";
import adminSchema from "korvessa-schema/models/users/admin";
import userSchema from "korvessa-schema/models/users/user";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ID, sample, type Samples, STAMPS } from "./sample";

/**
 * Spread into the user and the administrator, whose emails, services and failedLoginAttempts are
 * therefore the same nested objects.
 */
const login = {
  username: "0c83f57c786a0b4a39efab23731c7ebc",
  emails: [{ address: "ada@example.org", verified: true }],
  services: { password: { hash: "scrypt$…" } },
  failedLoginAttempts: [STAMPS.createdAt],
  ...STAMPS,
};

/**
 * Administrators need a key of their own because a repeated key in an object literal would replace
 * the earlier entry. The user's $set swaps the whole emails array, so the new address carries no
 * verified flag, while "services.password" replaces only that one service.
 */
export const usersSamples: Samples = {
  [COLLECTIONS_NAMES.USERS]: sample(
    userSchema,
    {
      qrCodeUrl: "https://files.example/code.png",
      loginQrCode: "https://files.example/login.png",
      loginQrCodeExpiresAt: STAMPS.updatedAt,
      accountId: ID,
      ...login,
    },
    { $set: { emails: [{ address: "ada@example.com" }], "services.password": { hash: "scrypt$…" } } },
  ),
  /** They are users too: this name is only for the table. */
  [`${COLLECTIONS_NAMES.USERS}-administrators`]: sample(
    adminSchema,
    { isSupervisor: true, supervisorGroup: "Support", profile: { name: "Ada" }, ...login },
    { $set: { supervisorGroup: "Sales" } },
  ),
  [COLLECTIONS_NAMES.PASSWORD_RESET_TOKENS]: sample(
    passwordResetTokenSchema,
    { userId: ID, token: "E3sTq0x7", communityId: ID, ...STAMPS },
    { $set: { usedAt: STAMPS.updatedAt } },
  ),
};
