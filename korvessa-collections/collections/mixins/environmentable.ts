/*
 * Stamps documents with the public `environment` setting as `env`, on insert and on each update
 * that changes something. An insert keeps an `env` that is already there, while an update replaces
 * it.
 */
import type { NewDocument } from "korvessa-platform/collection/collection";
import type { Modifier } from "korvessa-platform/documents/types";
import { setting, settings } from "korvessa-platform/settings";
import type { BeforeInsert, BeforeUpdate, Hooked } from "korvessa-collections/collections/mixins/hooks";

/** Notes in which deployment a document was written: copies of a database tell by it where they come from. */
export const environmentable = <Base extends Hooked>(base: Base) =>
  class Environmentable extends base {
    override beforeInsert(...[given, options, context]: BeforeInsert): NewDocument {
      // The base goes first, so an `env` that it fills in is kept as well.
      const document = super.beforeInsert(given, options, context);
      return document["env"] ? document : { ...document, env: setting("environment", settings.public) };
    }

    override beforeUpdate(...[selector, given, options, context]: BeforeUpdate): Modifier {
      const env = setting("environment", settings.public);
      // An empty modifier stays empty, so that the stamp alone does not turn it into a change.
      // `env` stands last and wins over one in the given `$set`.
      const modifier = Object.keys(given).length > 0 ? { ...given, $set: { ...given.$set, env } } : given;
      return super.beforeUpdate(selector, modifier, options, context);
    }
  };
