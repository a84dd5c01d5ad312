/*
 * Adds the optional old and new password to the whole form for a person.
 */
import changePasswordSchema from "korvessa-schema/components/accounts/change-password";
import peopleForm from "./form";

export const registrationSchema = peopleForm.extend(changePasswordSchema);
