/*
 * Adds the field `disabledCache` to written documents when the write option `disableCache` is set
 * and the environment is a test. The schema must know the field for this, so `attachSchema`
 * extends it under the same flag. Outside tests the schema, documents and modifiers pass through
 * unchanged.
 */
import type { NewDocument, WriteOptions } from "korvessa-platform/collection/collection";
import type { UpdateResult } from "korvessa-platform/collection/table";
import type { Modifier, Selector } from "korvessa-platform/documents/types";
import { environmentVariable } from "korvessa-platform/environment";
import type { CollectionClass } from "korvessa-collections/collections/helpers/stored";
import { type Schema, schema } from "korvessa-platform/schema/schema";
import type { AttachOptions } from "korvessa-schema/schema-collection";

/**
 * Optional, because writes without the option leave the field out.
 */
const mark = schema({ disabledCache: { type: Boolean, optional: true } });

/**
 * Lets a test mark the documents that it writes with the option `disableCache`, so that result caches pass them
 * by. It takes the environment's flag `isTest`.
 */
const common = <Base extends CollectionClass>(base: Base) =>
  class Common extends base {
    override attachSchema(described: Schema<object>, options?: AttachOptions): void {
      super.attachSchema(environmentVariable("isTest") ? described.extend(mark) : described, options);
    }

    protected override add(document: NewDocument, options: WriteOptions): string {
      return super.add(isMarking(options) ? { ...document, disabledCache: true } : document, options);
    }

    protected override write(selector: Selector, modifier: Modifier, options: WriteOptions): UpdateResult {
      // Merges into the given `$set` instead of replacing it: `{ $set: { name: "A" } }` becomes `{
      // $set: { name: "A", disabledCache: true } }`. The caller's modifier is not altered.
      const marked = isMarking(options)
        ? { ...modifier, $set: { ...modifier.$set, disabledCache: true } }
        : modifier;
      return super.write(selector, marked, options);
    }
  };

const isMarking = (options: WriteOptions): boolean =>
  Boolean(options["disableCache"] && environmentVariable("isTest"));

export default common;
