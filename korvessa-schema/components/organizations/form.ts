/*
 * Describes one submission that carries two documents, the organisation and its profile, each
 * under its own key and checked by its own schema. The membership may be left out.
 */
import organizationSchema, { membership } from "korvessa-schema/models/organizations/organization";
import organizationProfileSchema from "korvessa-schema/models/organizations/profile";
import { schema } from "korvessa-platform/schema/schema";

const organizationForm = schema({
  organization: organizationSchema
    .pick("name", "description")
    .extend(schema({ membership: { type: membership, optional: true } })),
  profile: organizationProfileSchema,
});

export default organizationForm;
