import { ValidationError } from "korvessa-platform/errors";
import { schema } from "korvessa-platform/schema/schema";
import { Flag, OptionalId } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Records of the account; of all accounts only when the terms say so. */
export const findByOptionalAccountIdBuilder = paramBuilder(
  schema({ accountId: OptionalId, accountOptional: Flag }),
  ({ accountId, accountOptional }) => {
    if (accountId) return { accountId };
    if (accountOptional) return {};
    throw new ValidationError([], "The accountId is required");
  },
);
