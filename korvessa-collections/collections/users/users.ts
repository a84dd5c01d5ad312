import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import sampleable from "korvessa-collections/collections/mixins/sampleable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import User from "korvessa-collections/models/users/user";
import * as usersQueries from "korvessa-collections/query-builders/users";
import adminSchema from "korvessa-schema/models/users/admin";
import userSchema from "korvessa-schema/models/users/user";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Who can sign in, once in each account. */
class UsersCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.USERS,
    schema: userSchema,
    kinds: [
      [{ isSupervisor: true }, adminSchema],
      [{}, userSchema],
    ],
    record: User,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  sampleable,
  redisNamespaceble,
  queryable2(usersQueries),
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    users: UsersCollection;
  }
}

export const Users = builder(UsersCollection, COLLECTIONS_NAMES.USERS);

export default Users;
