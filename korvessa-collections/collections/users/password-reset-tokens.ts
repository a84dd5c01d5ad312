import { hashLoginToken, stampLoginToken } from "korvessa-platform/accounts/login-tokens";
import type { FindOptions } from "korvessa-platform/collection/collection";
import type { FieldChoice, Selector } from "korvessa-platform/documents/types";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import PasswordResetToken from "korvessa-collections/models/users/password-reset-token";
import passwordResetTokenSchema from "korvessa-schema/models/users/password-reset-token";
import moment from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type NewToken = Readonly<{ tokenId: string; token: string }>;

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
) {
  /** Answers the token for the link that goes to the user. Only its hash is kept. */
  createNew({ communityId, userId }: Readonly<{ communityId: string; userId: string }>): NewToken {
    const { token } = stampLoginToken();
    return { tokenId: this.insert({ communityId, userId, token: hashLoginToken(token) }), token };
  }

  /** Finds a presented `token` by its hash. */
  override findOne(
    selector?: Selector | string | null,
    options?: FindOptions,
  ): PasswordResetToken | undefined {
    return super.findOne(hashed(selector), options);
  }

  /** The record of a token that still sets a password: for a day, and until somebody has used it. */
  findValid(selector: Selector, fields: FieldChoice = {}): PasswordResetToken | undefined {
    const oneDayAgo = moment().subtract(1, "day").toDate();
    const valid = { ...selector, usedAt: null, createdAt: { $gt: oneDayAgo } };
    return this.findOne(valid, { fields: { userId: 1, ...fields } });
  }

  /** Whatever the user has been sent by now chooses no password any more. */
  endAll(userId: string): void {
    this.update({ userId, usedAt: null }, { $set: { usedAt: new Date() } }, { multi: true });
  }

  /** Answers 0 to all but the first who uses a token. */
  markUsed(_id: string): number {
    return this.update({ _id, usedAt: null }, { $set: { usedAt: new Date() } });
  }
}

/** What is no text cannot be a token. */
function hashed(selector: Selector | string | null | undefined): Selector | string | null | undefined {
  if (typeof selector !== "object" || selector === null || !("token" in selector)) return selector;
  const { token } = selector;
  return typeof token === "string" ? { ...selector, token: hashLoginToken(token) } : null;
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "password-reset-tokens": PasswordResetTokensCollection;
  }
}

export const PasswordResetTokens = builder(
  PasswordResetTokensCollection,
  COLLECTIONS_NAMES.PASSWORD_RESET_TOKENS,
);
