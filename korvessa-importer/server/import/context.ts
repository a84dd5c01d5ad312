import { getCollection } from "korvessa-platform/collection/registry";
import { equals, type Fields, isFields } from "korvessa-platform/ejson";
import {
  getDynamicAttributesSchema,
  validatorOf,
} from "korvessa-collections/collections/mixins/has-custom-schema/helpers";
import { givenLocationId } from "korvessa-collections/collections/meetings/given-place-and-time";
import type Community from "korvessa-collections/models/communities/community";
import { storedNameOf } from "korvessa-importer/server/import/fields";
import meetingSchema from "korvessa-schema/models/meetings/meeting";
import organizationProfileSchema from "korvessa-schema/models/organizations/profile";
import profileSchema from "korvessa-schema/models/people/profile";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { get, set } from "korvessa-vendor/lodash";

const { MEETINGS, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

const SCHEMAS = {
  [PEOPLE_PROFILES]: profileSchema,
  [MEETINGS]: meetingSchema,
  [ORGANIZATIONS_PROFILES]: organizationProfileSchema,
};
export type Imported = keyof typeof SCHEMAS;

/** What became of a row. */
export type Outcome = Readonly<{
  how: "added" | "updated" | "ignored" | "removed";
  id?: string;
  /** The record before, and what was written to it. */
  existing?: Fields;
  written?: Fields;
  /** Fields that keep what they were changed to here since the last import. */
  kept?: readonly string[];
  /** What whoever imports should know of the row. */
  notes?: readonly string[];
}>;

type Options = Readonly<{
  community: Community;
  collectionName: Imported;
  /**
   * By field: `false` keeps a value that a record has; `true` lets that of the file in even if it has not changed there
   * since the last import.
   */
  overwrite?: Readonly<Fields> | undefined;
  campaignTemplateId?: string | undefined;
  isPartial?: boolean;
}>;

/** Where rows are imported to, and what they may change there. */
export class ImportContext {
  readonly community: Community;
  readonly collectionName: Imported;
  readonly campaignTemplateId: string | undefined;
  /** The rows are only what has changed since the last import. */
  readonly isPartial: boolean;
  readonly #overwrite: Readonly<Fields>;
  /** By their stored names. */
  readonly #protected: ReadonlySet<string>;
  readonly #validate: ReturnType<typeof validatorOf>;

  constructor({ community, collectionName, overwrite = {}, campaignTemplateId, isPartial = false }: Options) {
    this.community = community;
    this.collectionName = collectionName;
    this.campaignTemplateId = campaignTemplateId;
    this.isPartial = isPartial;
    this.#overwrite = overwrite;
    this.#protected = new Set(
      Object.keys(overwrite).flatMap((field) => (overwrite[field] === false ? storedNameOf(field) : [])),
    );
    const schema = SCHEMAS[collectionName];
    this.#validate = validatorOf(
      getDynamicAttributesSchema({ collectionName, communityId: community._id, schema }),
    );
  }

  /** Whether a field takes the file's value at each import. */
  overwrites(field: string): boolean {
    return this.#overwrite[field] === true;
  }

  /** What is new in the fields, as it will be stored. Throws when the community's records cannot hold it. */
  changes(fields: Readonly<Fields>, existing: object | undefined): Fields {
    if (Object.keys(fields).length === 0) return {};
    const { $set } = this.#validate({ $set: fields }, { modifier: true });
    const cleaned = isFields($set) ? $set : {};
    return Object.fromEntries(
      Object.keys(fields)
        .filter(
          (name) => Object.hasOwn(cleaned, name) && this.#isNew(name, cleaned[name], get(existing, name)),
        )
        .map((name) => [name, cleaned[name]]),
    );
  }

  #isNew(name: string, value: unknown, present: unknown): boolean {
    const isEmpty = present === undefined || present === null || present === "";
    return (isEmpty || !this.#protected.has(name)) && !equals(present, value);
  }

  /** The id of a place that the row names. It is made where nobody has used the name yet. */
  locationId(name: unknown): string | null | undefined {
    return givenLocationId({ _locationIdOrName: String(name) }, this.community._id);
  }

  /** Brings a record up to date, or makes a new one by `add`. */
  save(
    fields: Readonly<Fields>,
    existing: Readonly<{ _id: string }> | undefined,
    add: (document: Fields) => string,
  ): Outcome {
    const written = this.changes(fields, existing);
    if (!existing) return { how: "added", id: add(nested(written)), written };
    const { _id: id } = existing;
    const before = Object.fromEntries(
      Object.keys(written).map((name) => [name, get(existing, name) ?? null]),
    );
    if (Object.keys(written).length === 0) return { how: "ignored", id };
    const communityId = this.community._id;
    getCollection(this.collectionName).update({ _id: id, communityId }, { $set: written }, { communityId });
    return { how: "updated", id, existing: before, written };
  }
}

/** Fields by dotted names as a document. */
function nested(fields: Readonly<Fields>): Fields {
  const document: Fields = {};
  for (const [name, value] of Object.entries(fields)) set(document, name, value);
  return document;
}
