/*
 * Derives a collection class whose inserts and updates are cleaned and validated by the base
 * schema together with the attributes of the record's community. An insert carries its community
 * itself; an update has to find out which communities it touches, from the matching documents or,
 * for an upsert, from what would be written. What passes goes down to the layer below in its
 * cleaned form.
 */
import type { NewDocument, WriteOptions } from "korvessa-platform/collection/collection";
import type { UpdateResult } from "korvessa-platform/collection/table";
import type { Modifier, Selector } from "korvessa-platform/documents/types";
import { MethodError, VALIDATION_ERROR, ValidationError } from "korvessa-platform/errors";
import type { CollectionClass } from "korvessa-collections/collections/helpers/stored";
import { createValidator } from "korvessa-collections/collections/mixins/has-custom-schema/helpers";
import { changedFields } from "korvessa-collections/collections/mixins/helpers";
import type { Schema } from "korvessa-platform/schema/schema";
import { merge, uniq } from "korvessa-vendor/lodash";

/** What is checked here is stored as it is: the collection's own schema knows no community's fields. */
const CHECKED = { filter: false, autoConvert: false, validate: false };

/**
 * Lets records hold the fields that their community has added, and checks them. The option
 * `validateRequiredDynamicAttributes` asks for those that must not be missing.
 */
const hasCustomSchema = (schema: Schema<object>) => {
  if (!schema) throw new Error("hasCustomSchema requires a base schema");
  return <Base extends CollectionClass>(base: Base) =>
    class HasCustomSchema extends base {
      protected override add(document: NewDocument, options: WriteOptions): string {
        const validate = createValidator(this._name, document["communityId"], schema, enforcementIn(options));
        // `CHECKED` is spread last, so it wins over the same options given by the caller.
        return super.add(validate(document), { ...options, ...CHECKED });
      }

      protected override write(selector: Selector, modifier: Modifier, options: WriteOptions): UpdateResult {
        const isEnforced = Boolean(options["validateRequiredDynamicAttributes"]);
        // An update that touches base fields alone needs no community, and goes down for the usual
        // checks. Paths count by their first part: "address.city" is looked up as "address". With
        // enforcement this shortcut is closed, since a community may require a base field too.
        if (!isEnforced && changedFields(modifier).every((name) => Object.hasOwn(schema.definition, name)))
          return super.write(selector, modifier, options);
        const documents = this.table.find({
          selector,
          limit: options.multi ? 0 : 1,
          fields: { communityId: 1 },
        });
        // An upsert that finds nothing has no document to ask. The community comes from `$set`,
        // else from `$setOnInsert`, else from the selector, as later spreads win.
        const written = { ...selector, ...modifier.$setOnInsert, ...modifier.$set }["communityId"];
        const communities =
          documents.length === 0 && options.upsert
            ? [written]
            : uniq(documents.map(({ communityId }) => communityId));
        if (communities.length === 0) return super.write(selector, modifier, options);
        const checked = communities.map((communityId) => this.#check(communityId, modifier, options));
        // There is one write for all matching documents, so the modifiers cleaned for each
        // community are merged into one.
        return super.write(selector, merge({ $set: {} }, ...checked), { ...options, ...CHECKED });
      }

      #check(communityId: unknown, modifier: Modifier, options: WriteOptions): Modifier {
        try {
          return createValidator(
            this._name,
            communityId,
            schema,
            enforcementIn(options),
          )(modifier, {
            modifier: true,
          });
        } catch (error) {
          // Failures other than validation, such as a missing community, pass through unchanged.
          if (!(error instanceof ValidationError)) throw error;
          const reason = `Custom attribute validation error: ${error.reason}`;
          throw new MethodError(VALIDATION_ERROR, reason, { modifier });
        }
      }
    };
};

const enforcementIn = ({ validateRequiredDynamicAttributes }: WriteOptions) => ({
  validateRequiredDynamicAttributes: validateRequiredDynamicAttributes === true,
});

export default hasCustomSchema;
