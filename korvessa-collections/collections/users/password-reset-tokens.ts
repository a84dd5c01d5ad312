import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import PasswordResetToken from "korvessa-collections/models/users/password-reset-token";
import passwordResetTokenSchema from "korvessa-schema/models/users/password-reset-token";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Requests to set a new password. */
class PasswordResetTokensCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.PASSWORD_RESET_TOKENS,
    schema: passwordResetTokenSchema,
    record: PasswordResetToken,
  }),
  hooks,
  common,
  timestampable,
  redisNamespaceble,
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "password-reset-tokens": PasswordResetTokensCollection;
  }
}

export const PasswordResetTokens = builder(
  PasswordResetTokensCollection,
  COLLECTIONS_NAMES.PASSWORD_RESET_TOKENS,
);
