/*
 * Lifts the named values out of an insert or update into the hook context before the hooks beneath
 * see the write. They are therefore neither stored nor visible there, except through the context.
 */
import type { NewDocument } from "korvessa-platform/collection/collection";
import type { Modifier } from "korvessa-platform/documents/types";
import type { BeforeInsert, BeforeUpdate, Hooked } from "korvessa-collections/collections/mixins/hooks";
import { get, omit } from "korvessa-vendor/lodash";

/** Takes values out of a write that are not stored, and hands them to the after-hooks under their names. */
const virtualAttributes =
  ({ attributes = [] }: Readonly<{ attributes?: readonly string[] }> = {}) =>
  <Base extends Hooked>(base: Base) =>
    class VirtualAttributes extends base {
      override beforeInsert(...[document, options, context]: BeforeInsert): NewDocument {
        // A name the document lacks is still set in the context, as undefined.
        for (const name of attributes) context[name] = get(document, name);
        return super.beforeInsert(omit(document, attributes), options, context);
      }

      override beforeUpdate(...[selector, modifier, options, context]: BeforeUpdate): Modifier {
        // A value at the top of the modifier goes before one in `$set`; null or undefined there
        // falls through to `$set`.
        for (const name of attributes) context[name] = get(modifier, name) ?? modifier.$set?.[name];
        const { $set, ...others } = omit(modifier, attributes);
        // The names must come out of `$set` too, or they would be stored.
        const stored = $set ? { ...others, $set: omit($set, attributes) } : others;
        return super.beforeUpdate(selector, stored, options, context);
      }
    };

export default virtualAttributes;
