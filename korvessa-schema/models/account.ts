import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { domainSlug } from "korvessa-schema/types/helpers";
import searchCache from "korvessa-schema/types/search-cache";
import timestamps from "korvessa-schema/types/timestamps";

/** Members reach their organiser's support with these. */
const known = { readers: "everyone" } as const;

/** A customer: owns sites and communities. */
const accountSchema = schema(
  {
    companyName: { type: String, max: 100, ...known },
    /** Who looks after the customer, as text; counts when no user stands under `happinessOwnerId`. */
    happinessOwner: { type: String, optional: true, ...known },
    happinessOwnerId: { ...Id, optional: true },
    /** A link that signs somebody in works only once. */
    disallowAuthTokenReuse: { type: Boolean, optional: true },
  },
  "administrators",
)
  .extend(domainSlug("slug", "companyName"))
  .extend(timestamps)
  .extend(searchCache);

export type Account = DocumentOf<typeof accountSchema>;

export default accountSchema;
