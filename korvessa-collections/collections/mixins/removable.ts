import type { WriteCallback } from "korvessa-platform/collection/collection";
import { atomic } from "korvessa-platform/collection/tables";
import type { Fields } from "korvessa-platform/ejson";
import type { CollectionClass } from "korvessa-collections/collections/helpers/stored";
import type { Queryable } from "korvessa-collections/collections/mixins/queryable2";
import type { Schema } from "korvessa-platform/schema/schema";
import type { AttachOptions, SchemaCollection } from "korvessa-schema/schema-collection";
import removableSchema from "korvessa-schema/types/removable";
import { logMongoQueries } from "korvessa-utilities/common/logs/mongo-queries";
import { buildNoopThrow } from "korvessa-utilities/common/noop";
import { SAFE_REMOVAL_BATCH_LIMIT } from "korvessa-utilities/constants/files";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";
import type { Terms } from "korvessa-utilities/lib/query-builder/query-builder";

export type RemoveManyOptions = Readonly<{
  /** Only marks the documents as removed, and leaves the rest to a job. */
  defer?: boolean;
  deferDateAttribute?: string;
  deferWithValues?: Readonly<Fields>;
  skipJob?: boolean;
  noHooks?: boolean;
  includingAccount?: boolean;
}>;

/** Removes what a named query finds: at once, or by marking it and leaving the work to a job. */
const removable = <Base extends CollectionClass>(base: Base) =>
  class Removable extends base {
    readonly isRemovable = true;

    /** A mark that the schema does not know would be cleaned away, and nothing removed. */
    override attachSchema(schema: Schema<object>, options?: AttachOptions): void {
      super.attachSchema("removedAt" in schema.definition ? schema : schema.extend(removableSchema), options);
    }

    removeManyBy(
      this: Queryable & Pick<SchemaCollection, "_name">,
      filterType: string,
      terms: Terms,
      scope: Terms = {},
      options: RemoveManyOptions = {},
      callback?: WriteCallback,
    ): void {
      const { defer = false, skipJob = false, noHooks = false, includingAccount = false } = options;
      const scoped = { ...terms, ...scope };
      logMongoQueries("removeManyBy", { collectionName: this._name, filterType, defer, skipJob }, scoped);
      if (!defer) {
        this.removeBy(filterType, scoped, { includingAccount }, callback);
        return;
      }
      const { deferDateAttribute = "removedAt", deferWithValues } = options;
      const { selected } = terms;
      const isJobDue =
        !skipJob &&
        Array.isArray(selected) &&
        selected.length > 0 &&
        selected.length <= SAFE_REMOVAL_BATCH_LIMIT;
      // Marks and job are stored together: nothing is removed later of which the caller was told that it failed.
      atomic(() => {
        const $set = { [deferDateAttribute]: new Date(), ...deferWithValues };
        this.updateBy(filterType, scoped, { $set }, { multi: true, noHooks }, buildNoopThrow());
        if (!isJobDue) return;
        const params = {
          ...terms,
          collectionName: this._name,
          filterType,
          scope,
          includingAccount,
          ...(options.deferDateAttribute && { deferDateAttribute }),
        };
        createJob({ type: JOB_TYPES.REMOVE_MANY, params });
      });
    }
  };

export default removable;
