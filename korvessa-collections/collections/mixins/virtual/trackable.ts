import type { Modifier } from "korvessa-platform/documents/types";
import type { BeforeUpdate, Hooked } from "korvessa-collections/collections/mixins/hooks";
import { pick } from "korvessa-vendor/lodash";

/**
 * Hands the after-hooks of an update the documents as they were before: `context.prevValues`, by id. Without
 * field names they get them whole. Several mixins of one collection may each ask for fields.
 */
const trackable =
  (fields: readonly string[] = []) =>
  <Base extends Hooked>(base: Base) =>
    class Trackable extends base {
      override beforeUpdate(...[selector, modifier, options, context]: BeforeUpdate): Modifier {
        const { prevValues = {} } = context;
        const documents = this.table.find({ selector, limit: options.multi ? 0 : 1 });
        context.prevValues = Object.fromEntries(
          documents.map((document) => [
            document._id,
            { ...prevValues[document._id], ...(fields.length > 0 ? pick(document, fields) : document) },
          ]),
        );
        return super.beforeUpdate(selector, modifier, options, context);
      }
    };

export default trackable;
