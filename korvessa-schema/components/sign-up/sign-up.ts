import { schema } from "korvessa-platform/schema/schema";
import newAccountSchema from "./new";

const name = { type: String, max: 100 } as const;

export const SignUpSchema = newAccountSchema.extend(
  schema({
    firstName: name,
    lastName: name,
    /** The community's code, where it asks for one. */
    signUpAccessCode: { type: String, optional: true },
  }),
);
