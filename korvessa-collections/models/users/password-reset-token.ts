import { collectedRecordOf } from "korvessa-collections/models/record";
import passwordResetTokenSchema from "korvessa-schema/models/users/password-reset-token";

/** A request to set a new password. */
export default class PasswordResetToken extends collectedRecordOf(passwordResetTokenSchema) {}
