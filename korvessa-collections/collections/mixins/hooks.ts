import type { NewDocument, WriteOptions } from "korvessa-platform/collection/collection";
import { BeginAnewError, type UpdateResult } from "korvessa-platform/collection/table";
import { atomic } from "korvessa-platform/collection/tables";
import type { Document, Modifier, Selector } from "korvessa-platform/documents/types";
import type { CollectionClass } from "korvessa-collections/collections/helpers/stored";
import { textOf } from "korvessa-utilities/common/operation";
import { createTimeDebugger } from "korvessa-utilities/common/time-debugger";

/** What the hooks of one write tell each other. Each write has its own. */
export type WriteContext = {
  /** The documents that an update changes. Afterwards its selector may no longer find them. */
  changedIds?: readonly string[];
  /** The documents as they were before an update, by id: those fields that `trackable` follows. */
  prevValues?: Readonly<Record<string, Readonly<Record<string, unknown>>>>;
  /** The documents that are being removed. */
  removedItems?: readonly Document[];
  [name: string]: unknown;
};

/** What each hook is given, in this order: `afterInsert(...[id, document, options, context]: AfterInsert)`. */
export type BeforeInsert = [document: NewDocument, options: WriteOptions, context: WriteContext];
export type AfterInsert = [id: string, ...BeforeInsert];
export type BeforeUpdate = [
  selector: Selector,
  modifier: Modifier,
  options: WriteOptions,
  context: WriteContext,
];
export type AfterUpdate = [
  selector: Selector,
  modifier: Modifier,
  options: WriteOptions,
  result: number,
  context: WriteContext,
];
export type BeforeRemove = [selector: Selector, options: WriteOptions, context: WriteContext];
export type AfterRemove = [selector: Selector, options: WriteOptions, result: number, context: WriteContext];

/**
 * Runs a write and what follows from it as one transaction. A refusal leaves nothing behind; what follows may
 * fail without taking the write back, and the caller hears of it.
 */
function asOne<Result>(
  write: (context: WriteContext) => Result,
  follow: (result: Result, context: WriteContext) => void,
): Result {
  const { written, failures } = atomic(
    () => {
      const context: WriteContext = {};
      const written = write(context);
      try {
        follow(written, context);
      } catch (error) {
        if (error instanceof BeginAnewError) throw error;
        return { written, failures: [error] };
      }
      return { written, failures: [] };
    },
    { mayRepeat: true },
  );
  if (failures.length > 0) throw failures[0];
  return written;
}

/** Tells the operator which hook a write has spent its time in, where the settings ask for it. */
const timerOf = (collectionName: string | null, subject: NewDocument | Selector) =>
  createTimeDebugger({
    collectionName: collectionName ?? "",
    docId: textOf(subject, "_id"),
    communityId: textOf(subject, "communityId"),
  });

/**
 * Brackets every write with a hook before and one after it. Overrides pass the call on, before or after their
 * own work. The option `noHooks` leaves them all out: it is for the collections' own repairs.
 */
const hooks = <Base extends CollectionClass>(base: Base) =>
  class Hooks extends base {
    /** Answers the document to insert. What it throws stops the write. */
    beforeInsert(...[document]: BeforeInsert): NewDocument {
      return document;
    }

    afterInsert(..._hook: AfterInsert): void {}

    /** Answers the modifier to apply. */
    beforeUpdate(...[, modifier]: BeforeUpdate): Modifier {
      return modifier;
    }

    afterUpdate(..._hook: AfterUpdate): void {}

    /** Answers `false` to keep the documents. */
    beforeRemove(..._hook: BeforeRemove): boolean | void {}

    afterRemove(..._hook: AfterRemove): void {}

    protected override add(given: NewDocument, options: WriteOptions): string {
      if (options["noHooks"]) return super.add(given, options);
      const lap = timerOf(this._name, given);
      let document = given;
      return asOne(
        (context) => {
          document = this.beforeInsert(given, options, context);
          lap("beforeInsert");
          const id = super.add(document, options);
          lap("insert");
          return id;
        },
        (id, context) => {
          this.afterInsert(id, document, options, context);
          lap("afterInsert");
        },
      );
    }

    protected override write(selector: Selector, given: Modifier, options: WriteOptions): UpdateResult {
      if (options["noHooks"]) return super.write(selector, given, options);
      const lap = timerOf(this._name, selector);
      let modifier = given;
      return asOne(
        (context) => {
          const found = this.table.find({ selector, limit: options.multi ? 0 : 1, fields: { _id: 1 } });
          context.changedIds = found.map(({ _id }) => _id);
          modifier = this.beforeUpdate(selector, given, options, context);
          lap("beforeUpdate");
          const result = super.write(selector, modifier, options);
          if (result.insertedId !== undefined) context.changedIds = [result.insertedId];
          lap("update");
          return result;
        },
        ({ numberAffected }, context) => {
          this.afterUpdate(selector, modifier, options, numberAffected, context);
          lap("afterUpdate");
        },
      );
    }

    protected override erase(selector: Selector, options: WriteOptions): number {
      if (options["noHooks"]) return super.erase(selector, options);
      const lap = timerOf(this._name, selector);
      let isKept = false;
      return asOne(
        (context) => {
          isKept = this.beforeRemove(selector, options, context) === false;
          lap("beforeRemove");
          const count = isKept ? 0 : super.erase(selector, options);
          lap("remove");
          return count;
        },
        (count, context) => {
          if (isKept) return;
          this.afterRemove(selector, options, count, context);
          lap("afterRemove");
        },
      );
    }
  };

export default hooks;

/** A collection class with hooks, as the mixins that use them need it. */
export type Hooked = ReturnType<typeof hooks<CollectionClass>>;
