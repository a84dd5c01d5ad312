import { getCollection } from "korvessa-platform/collection/registry";
import { equals, type Fields, isFields } from "korvessa-platform/ejson";
import {
  getDynamicAttributesSchema,
  validatorOf,
} from "korvessa-collections/collections/mixins/has-custom-schema/helpers";
import { givenLocationId } from "korvessa-collections/collections/meetings/given-place-and-time";
import type { LastImport } from "korvessa-collections/collections/data-import/last-imports";
import type Community from "korvessa-collections/models/communities/community";
import { storedNameOf } from "korvessa-importer/server/import/fields";
import { Known } from "korvessa-importer/server/import/known";
import { PeopleFinder } from "korvessa-importer/server/import/people-finder";
import type { Row } from "korvessa-importer/server/import/row";
import { Sheet } from "korvessa-importer/server/import/sheet";
import meetingSchema from "korvessa-schema/models/meetings/meeting";
import organizationProfileSchema from "korvessa-schema/models/organizations/profile";
import profileSchema from "korvessa-schema/models/people/profile";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { get, set, uniq } from "korvessa-vendor/lodash";

const { MEETINGS, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

const SCHEMAS = {
  [PEOPLE_PROFILES]: profileSchema,
  [MEETINGS]: meetingSchema,
  [ORGANIZATIONS_PROFILES]: organizationProfileSchema,
};
export type Imported = keyof typeof SCHEMAS;

/** What records can be. Outside systems number sessions and private meetings each for themselves. */
export type Kind = "people" | "sessions" | "private meetings" | "organizations";

/** Who or what came into a list, and went from it, by their names. */
export type Move = Readonly<{ list: string; came: readonly string[]; went: readonly string[] }>;

/** What became of a row. */
export type Outcome = Readonly<{
  how: "added" | "updated" | "ignored" | "removed";
  id?: string;
  /** The record before, and what was written to it. */
  existing?: Fields;
  written?: Fields;
  /** Fields that keep what they were changed to here since the last import. */
  kept?: readonly string[];
  moves?: readonly Move[];
  /** Whom and what the row's lists have named, for the next import. */
  lists?: LastImport["lists"];
  /** The address that an account has got by the row, or has had by it before. */
  address?: string;
  /** Whether it brings more once somebody else has left an address. */
  isWaiting?: boolean;
  /** What whoever imports should know of the row. */
  notes?: readonly string[];
  /** What an earlier answer has told of it, and still holds. */
  known?: readonly string[];
}>;

/** What goes with a field when it is emptied. */
const BESIDE: Readonly<Record<string, readonly string[]>> = {
  startsAt: ["hasStartDate", "hasStartTime"],
  picture: ["importedImageUrl"],
};

/** Nobody is without any name. */
const OTHER_NAME: Readonly<Record<string, string>> = { firstName: "lastName", lastName: "firstName" };

type Options = Readonly<{
  community: Community;
  collectionName: Imported;
  kind: Kind;
  source: string;
  /**
   * By field: `false` keeps a value that a record has; `true` lets that of the file in even if it has not changed there
   * since the last import.
   */
  overwrite?: Readonly<Fields> | undefined;
  campaignTemplateId?: string | undefined;
  sheet?: Sheet;
  known?: Known;
}>;

/** Where rows are imported to, and what they may change there. */
export class ImportContext {
  readonly community: Community;
  readonly collectionName: Imported;
  readonly kind: Kind;
  /** The list to which the rows belong; what another one says of a record is known beside it. */
  readonly source: string;
  readonly campaignTemplateId: string | undefined;
  /** Whom and what the list names now. */
  readonly sheet: Sheet;
  readonly known: Known;
  readonly people: PeopleFinder;
  readonly #overwrite: Readonly<Fields>;
  /** By their stored names. */
  readonly #protected: ReadonlySet<string>;
  readonly #validate: ReturnType<typeof validatorOf>;

  constructor({
    community,
    collectionName,
    kind,
    source,
    overwrite = {},
    campaignTemplateId,
    sheet = new Sheet(),
    known = new Known(),
  }: Options) {
    this.community = community;
    this.collectionName = collectionName;
    this.kind = kind;
    this.source = source;
    this.campaignTemplateId = campaignTemplateId;
    this.sheet = sheet;
    this.known = known;
    this.people = new PeopleFinder(community, source);
    this.#overwrite = overwrite;
    this.#protected = new Set(
      Object.keys(overwrite).flatMap((field) => (overwrite[field] === false ? storedNameOf(field) : [])),
    );
    const schema = SCHEMAS[collectionName];
    this.#validate = validatorOf(
      getDynamicAttributesSchema({ collectionName, communityId: community._id, schema }),
    );
  }

  get isPrivate(): boolean {
    return this.kind === "private meetings";
  }

  /** Whether a field takes the file's value at each import. */
  overwrites(field: string): boolean {
    return this.#overwrite[field] === true;
  }

  /** Whether a value that a record has is not the file's to change. */
  protects(field: string): boolean {
    return this.#protected.has(storedNameOf(field));
  }

  /** Whether a record can be without what a row has emptied. */
  canClear(field: string, existing: object | undefined, { emptied }: Row): boolean {
    if (this.protects(field) || field === "name") return false;
    const other = OTHER_NAME[field];
    return other === undefined || (!emptied.includes(other) && Boolean(get(existing, other)));
  }

  /** The fields as they will be stored. Throws when the community's records cannot hold them. */
  clean(fields: Readonly<Fields>): Fields {
    if (Object.keys(fields).length === 0) return {};
    const { $set } = this.#validate({ $set: fields }, { modifier: true });
    return isFields($set) ? $set : {};
  }

  /** What is new in the fields, as it will be stored. */
  changes(fields: Readonly<Fields>, existing: object | undefined): Fields {
    const cleaned = this.clean(fields);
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

  /** Brings a record up to date, without what the file has `cleared`, or makes a new one by `add`. */
  save(
    fields: Readonly<Fields>,
    existing: Readonly<{ _id: string }> | undefined,
    add: (document: Fields) => string,
    cleared: readonly string[] = [],
  ): Outcome {
    const $set = this.changes(fields, existing);
    if (!existing) return { how: "added", id: add(nested($set)), written: $set };
    const { _id: id } = existing;
    const emptied = uniq(cleared.map(storedNameOf)).filter((name) => !Object.hasOwn($set, name));
    const written = { ...$set, ...Object.fromEntries(emptied.map((name) => [name, null])) };
    const before = Object.fromEntries(
      Object.keys(written).map((name) => [name, get(existing, name) ?? null]),
    );
    if (Object.keys(written).length === 0) return { how: "ignored", id };
    const $unset = Object.fromEntries(
      emptied.flatMap((name) => [name, ...(BESIDE[name] ?? [])]).map((name) => [name, ""]),
    );
    const communityId = this.community._id;
    getCollection(this.collectionName).update(
      { _id: id, communityId },
      { ...(Object.keys($set).length > 0 && { $set }), ...(emptied.length > 0 && { $unset }) },
      { communityId },
    );
    return { how: "updated", id, existing: before, written };
  }
}

/** Fields by dotted names as a document. */
function nested(fields: Readonly<Fields>): Fields {
  const document: Fields = {};
  for (const [name, value] of Object.entries(fields)) set(document, name, value);
  return document;
}
