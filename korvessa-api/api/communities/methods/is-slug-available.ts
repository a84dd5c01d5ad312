/*
 * Tells an administrator whether a slug is still free, asking on the server and answering nothing
 * definite in a simulation.
 */
import { isSlugFree } from "korvessa-api/api/communities/helpers";
import { scoped } from "korvessa-api/utils/methods";
import { forAdministrators } from "korvessa-api/utils/methods/authorizable";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { sluggify } from "korvessa-schema/types/helpers/domain-slug";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";

const argumentSchema = schema({ slug: String }).extend(scopedSchema);

/** Whether the community, or a new one, can have this subdomain. */
export const isSlugAvailable = new ValidatedMethod<DocumentOf<typeof argumentSchema>, boolean | null>({
  name: "communities/communities#isSlugAvailable",
  schema: argumentSchema,
  isCleaned: true,
  isRead: true,
  authorizable: forAdministrators,
  mixins: [scoped],
  run({ slug }) {
    // Here null means not known yet, which a plain false would confuse with taken. The slug is
    // brought into its final form first, so the answer holds for that form.
    return this.isSimulation ? null : isSlugFree(sluggify(slug), this.communityId);
  },
});
