import { normalizedName } from "korvessa-schema/models/organizations/normalized-name";
import { schema } from "korvessa-platform/schema/schema";
import GENDERS from "korvessa-utilities/constants/genders";
import { valuesOf } from "korvessa-utilities/constants/table";

/** What a person has in common with their profile in each community. */
const essentials = schema({
  /** The community's code as it was given at sign-up. */
  signUpAccessCode: { type: String, optional: true, label: "Access Code", readers: "nobody" },
  /** Stands behind the full name: "PhD". */
  credentials: { type: String, optional: true, label: "Credentials", max: 75 },
  gender: { type: String, optional: true, allowedValues: valuesOf(GENDERS), readers: "owner" },
})
  .extend(
    normalizedName({ fieldName: "firstName", props: { optional: true, label: "First name", max: 100 } }),
  )
  .extend(normalizedName({ fieldName: "lastName", props: { optional: true, label: "Last name", max: 100 } }));

export default essentials;
