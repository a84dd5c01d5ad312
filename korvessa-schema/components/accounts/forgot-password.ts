import { email } from "korvessa-schema/types/helpers";

/** Asks for a link to set a new password. */
const forgotPasswordSchema = email("email", { optional: false });

export default forgotPasswordSchema;
