/*
 * Renames `photo` to `picture` in inserted documents and in the `$set` and `$setOnInsert` of
 * updates. An insert is renamed after the inner hooks have run, so they still see `photo`; an
 * update is renamed before them, so they see `picture`.
 */
import type { NewDocument } from "korvessa-platform/collection/collection";
import type { Modifier } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import type { BeforeInsert, BeforeUpdate, Hooked } from "korvessa-collections/collections/mixins/hooks";

function toPicture({ photo, ...fields }: Readonly<Fields>): Fields {
  // A given `photo` replaces a `picture` beside it, even when it is null; undefined leaves the
  // `picture` alone.
  return photo === undefined ? fields : { ...fields, picture: photo };
}

/** Forms and imports give a `photo`; documents keep it as their `picture`. */
export const hasPicture = <Base extends Hooked>(base: Base) =>
  class HasPicture extends base {
    override beforeInsert(...[given, options, context]: BeforeInsert): NewDocument {
      return toPicture(super.beforeInsert(given, options, context));
    }

    override beforeUpdate(...[selector, given, options, context]: BeforeUpdate): Modifier {
      const { $set, $setOnInsert } = given;
      const modifier = {
        ...given,
        ...($set && { $set: toPicture($set) }),
        ...($setOnInsert && { $setOnInsert: toPicture($setOnInsert) }),
      };
      return super.beforeUpdate(selector, modifier, options, context);
    }
  };
