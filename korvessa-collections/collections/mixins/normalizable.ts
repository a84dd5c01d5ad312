/*
 * Adds lower-cased copies of the chosen fields to inserts and updates before the next
 * `beforeInsert` or `beforeUpdate` in the chain sees them. Both hooks derive the copy's name and
 * value through the same two helpers, so a field and its copy are written in one operation.
 */
import type { NewDocument } from "korvessa-platform/collection/collection";
import type { Modifier } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import type { BeforeInsert, BeforeUpdate, Hooked } from "korvessa-collections/collections/mixins/hooks";
import { camelCase } from "korvessa-vendor/lodash";

/**
 * `name` gives `normalizedName`, and `lastName` gives `normalizedLastName`.
 */
const toNormalized = (field: string): string => camelCase(`normalized ${field}`);

function lowerCased(field: string, value: unknown): string {
  if (typeof value === "string") return value.toLowerCase();
  throw new TypeError(`"${field}" must be a text to be found in any letter case, not ${String(value)}`);
}

/** Keeps lower-cased copies of text fields, such as `normalizedName`, by which documents are found and sorted. */
export const normalizable =
  (fields: readonly string[] = ["name"]) =>
  <Base extends Hooked>(base: Base) =>
    class Normalizable extends base {
      readonly isNormalizable = true;
      readonly normalizableFields = fields;

      override beforeInsert(...[document, options, context]: BeforeInsert): NewDocument {
        const copies: Fields = {};
        for (const field of fields) {
          const value = document[field];
          // An empty or missing value gets no copy and is not checked for being a text.
          if (value) copies[toNormalized(field)] = lowerCased(field, value);
        }
        return super.beforeInsert({ ...document, ...copies }, options, context);
      }

      /**
       * `$set: { name: "Ada" }` also sets `normalizedName` to "ada". A null is copied as null, and
       * unsetting the field unsets its copy.
       */
      override beforeUpdate(...[selector, modifier, options, context]: BeforeUpdate): Modifier {
        const set: Fields = {};
        const unset: Fields = {};
        for (const field of fields) {
          const value = modifier.$set?.[field];
          if (value || value === null)
            set[toNormalized(field)] = value === null ? null : lowerCased(field, value);
          else if (modifier.$unset && field in modifier.$unset) unset[toNormalized(field)] = "";
        }
        // An operator is added or replaced only when there are copies for it, so other modifiers
        // gain no empty `$set` or `$unset`.
        const changed = {
          ...modifier,
          ...(Object.keys(set).length > 0 && { $set: { ...modifier.$set, ...set } }),
          ...(Object.keys(unset).length > 0 && { $unset: { ...modifier.$unset, ...unset } }),
        };
        return super.beforeUpdate(selector, changed, options, context);
      }
    };
