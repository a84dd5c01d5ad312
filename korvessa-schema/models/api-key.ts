import { isServer } from "korvessa-platform/environment";
import { type DocumentOf, type FieldContext, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import timestamps from "korvessa-schema/types/timestamps";
import { secret } from "korvessa-schema/utils/secret";
import { decrypt, lookupHash } from "korvessa-utilities/common/secrets";
import { CRUD } from "korvessa-utilities/constants/permissions";
import { valuesOf } from "korvessa-utilities/constants/table";

function hashOfToken({ write, sibling }: FieldContext): string | undefined {
  const token = sibling("token").value;
  return isServer && write && typeof token === "string" && token !== ""
    ? lookupHash(decrypt(token))
    : undefined;
}

/** Lets a program of somebody else work with a community's data. */
export const apiKey = schema(
  {
    /** The `lookupHash` of the token: by it the key is found when the program presents the token. */
    tokenHash: { type: String, optional: true, readers: "nobody", autoValue: hashOfToken },
    token: { type: String, ...secret() },
    scope: { type: String, optional: true },
    can: Array,
    "can.$": { type: String, allowedValues: valuesOf(CRUD) },
    invalidatedAt: { type: Date, optional: true },
  },
  "administrators",
)
  .extend(communityOwned())
  .extend(timestamps);

export type ApiKey = DocumentOf<typeof apiKey>;
