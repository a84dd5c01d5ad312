/*
 * Stores credits and keeps the sum in each person's community profile in step by adding
 * differences, not by counting anew. An insert adds the new credits. An update notes the documents
 * as they were in the write context, which both of its hooks share, and afterwards adds the new
 * state and subtracts the old. A removal subtracts while the documents can still be read. All
 * three go through addToProfiles, which writes on the server only.
 */
import type { NewDocument } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document, Modifier } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks, {
  type WriteContext,
  type AfterInsert,
  type AfterUpdate,
  type BeforeRemove,
  type BeforeUpdate,
} from "korvessa-collections/collections/mixins/hooks";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import CeuCreditModel from "korvessa-collections/models/meetings/ceu-credit";
import * as ceuCreditsQueries from "korvessa-collections/query-builders/meetings/ceu-credits";
import { ceuCreditSchema } from "korvessa-schema/models/meetings/ceu-credit";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { groupBy, keyBy, sumBy } from "korvessa-vendor/lodash";

/** Credits for continuing education. A person's profile has the sum of those that they have got in the community. */
class CeuCreditsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.CEU_CREDITS,
    schema: ceuCreditSchema,
    record: CeuCreditModel,
    associations: {
      person: COLLECTIONS_NAMES.PEOPLE,
      meeting: COLLECTIONS_NAMES.MEETINGS,
    },
  }),
  hooks,
  common,
  aggregatable,
  timestampable,
  redisNamespaceble,
  queryable2(ceuCreditsQueries),
) {
  override afterInsert(...[id, document, options, context]: AfterInsert): void {
    addToProfiles([document]);
    super.afterInsert(id, document, options, context);
  }

  override beforeUpdate(...[selector, modifier, options, context]: BeforeUpdate): Modifier {
    // The old state has to be read before the write, since the table holds only the new one
    // afterwards. It travels to afterUpdate in the context.
    if (isServer) context.prevValues = keyBy(this.#findChanged(context), "_id");
    return super.beforeUpdate(selector, modifier, options, context);
  }

  override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
    // Old and new go in together, so only the difference reaches a profile: from 2 to 5 credits
    // gives 5 - 2 = 3. If the credits pass to another person, the two states fall into different
    // groups: the former holder loses 2 and the new one gains 5.
    addToProfiles([
      ...this.#findChanged(context),
      ...Object.values(context.prevValues ?? {}).map((before) => ({
        ...before,
        credits: -creditsOf(before),
      })),
    ]);
    super.afterUpdate(selector, modifier, options, result, context);
  }

  override beforeRemove(...[selector, options, context]: BeforeRemove): boolean | void {
    if (isServer)
      addToProfiles(
        this.table.find({ selector }).map((credit) => ({ ...credit, credits: -creditsOf(credit) })),
      );
    return super.beforeRemove(selector, options, context);
  }

  #findChanged({ changedIds = [] }: WriteContext): Document[] {
    return this.table.find({ selector: { _id: { $in: changedIds } } });
  }
}

/**
 * Absent or null credits count as 0.
 */
const creditsOf = ({ credits }: NewDocument): number => Number(credits ?? 0);

/** Brings the sums up to date by what has come; what has gone counts as negative. */
function addToProfiles(changes: readonly NewDocument[]): void {
  if (!isServer) return;
  // Nothing else follows from a sum, and a change of the meeting's credits concerns thousands.
  const options = { noHooks: true, pushToRedis: false };
  // Changes are gathered by person and community first, so that many of them lead to one write for
  // each profile.
  for (const own of Object.values(
    groupBy(changes, ({ personId, communityId }) => [personId, communityId].join()),
  )) {
    const ceuCredits = sumBy(own, creditsOf);
    // A sum of zero is skipped, so an update that leaves the credits as they were does not move
    // the profile's updatedAt.
    if (!own[0] || ceuCredits === 0) continue;
    const { personId, communityId } = own[0];
    getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).update(
      { personId, communityId },
      { $inc: { ceuCredits }, $set: { updatedAt: new Date() } },
      options,
    );
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "ceu-credits": CeuCreditsCollection;
  }
}

export const CeuCredits = builder(CeuCreditsCollection, COLLECTIONS_NAMES.CEU_CREDITS);
