/*
 * Joins the parts of a person that are stored apart into one submission: the person, the profile,
 * the user and, at the top level, the e-mail address and password. The profile comes without the
 * ids that tie it to a person and a community.
 */
import { password } from "korvessa-schema/components/accounts/password";
import personSchema from "korvessa-schema/models/people/person";
import profileSchema from "korvessa-schema/models/people/profile";
import { schema } from "korvessa-platform/schema/schema";
import { email, identifiable } from "korvessa-schema/types/helpers";

/**
 * The id may be absent, so a person who is not stored yet passes as well.
 */
const person = identifiable("_id", { optional: true }).extend(
  personSchema.pick("firstName", "lastName", "credentials", "address"),
);

/** A person with their profile in the community and what they sign in with. */
const peopleForm = schema({
  password: { ...password, optional: true },
  person: { type: person, optional: true },
  profile: profileSchema.omit("personId", "communityId", "isSample"),
  user: { type: schema({ _id: { type: String, optional: true } }), optional: true },
}).extend(email());

export default peopleForm;
