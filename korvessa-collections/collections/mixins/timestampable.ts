/*
 * Adds `createdAt` and `updatedAt` to writes on their way through the before-hooks. Inserts are
 * stamped after the hooks beneath have run, updates before, so those hooks already see the new
 * `updatedAt`. Empty documents and modifiers pass through unstamped.
 */
import type { NewDocument } from "korvessa-platform/collection/collection";
import type { Modifier } from "korvessa-platform/documents/types";
import type { BeforeInsert, BeforeUpdate, Hooked } from "korvessa-collections/collections/mixins/hooks";

const isEmpty = (value: object): boolean => Object.keys(value).length === 0;

/** Notes when a document was created and last changed, unless the write says `skipTimestamps`. */
export const timestampable = <Base extends Hooked>(base: Base) =>
  class Timestampable extends base {
    override beforeInsert(...[given, options, context]: BeforeInsert): NewDocument {
      const document = super.beforeInsert(given, options, context);
      if (options["skipTimestamps"] || isEmpty(document)) return document;
      const now = new Date();
      // One `now` serves both fields, so they are equal at creation, and it replaces dates the
      // caller gave.
      return { ...document, createdAt: now, updatedAt: now };
    }

    override beforeUpdate(...[selector, given, options, context]: BeforeUpdate): Modifier {
      if (options["skipTimestamps"] || isEmpty(given))
        return super.beforeUpdate(selector, given, options, context);
      const now = new Date();
      // `updatedAt` overrides a given one, whereas in an upsert a `createdAt` given under
      // `$setOnInsert` wins over the current time.
      const modifier = {
        ...given,
        $set: { ...given.$set, updatedAt: now },
        ...(options.upsert && { $setOnInsert: { createdAt: now, ...given.$setOnInsert } }),
      };
      return super.beforeUpdate(selector, modifier, options, context);
    }
  };
