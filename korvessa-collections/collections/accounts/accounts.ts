/*
 * Defines the accounts collection and makes it available to the rest of the program. The class
 * adds no methods of its own: its behaviour comes from the stored base, which ties together name,
 * schema and record class, and from the mixins listed after it. The builder receives the class
 * along with the same name constant that the stored base is given.
 */
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import emitEvent from "korvessa-collections/collections/mixins/emit-event";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import searchable from "korvessa-collections/collections/mixins/searchable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import Account from "korvessa-collections/models/accounts/account";
import accountSchema from "korvessa-schema/models/account";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The customers, to whom communities belong. */
class AccountsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.ACCOUNTS,
    schema: accountSchema,
    record: Account,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  redisNamespaceble,
  queryable2(),
  persistable,
  searchable(),
  emitEvent,
) {}

/**
 * Merges this class into the registry's Collections interface under its key. This concerns types
 * alone and leaves nothing behind at run time.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    accounts: AccountsCollection;
  }
}

export const Accounts = builder(AccountsCollection, COLLECTIONS_NAMES.ACCOUNTS);
