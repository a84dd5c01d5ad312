import {
  Collection,
  type NewDocument,
  toSelector,
  type WriteOptions,
} from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import type { UpdateResult } from "korvessa-platform/collection/table";
import { atomic } from "korvessa-platform/collection/tables";
import { documentForUpsert } from "korvessa-platform/documents/modifier";
import { compileSelector } from "korvessa-platform/documents/selector";
import type { Document, FieldChoice, Modifier, Selector } from "korvessa-platform/documents/types";
import { equalValues } from "korvessa-platform/documents/values";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { MethodError, ValidationError } from "korvessa-platform/errors";
import { newDocumentId } from "korvessa-platform/methods/document-ids";
import { type ReadAttribute, type Reader, readableFields } from "korvessa-platform/schema/readers";
import type { Association, CleanOptions, Schema, WriteKind } from "korvessa-platform/schema/schema";
import { type Link, idOf, linksOf } from "korvessa-schema/utils/associations";
import { ASSOCIATION_OPTION } from "korvessa-utilities/constants/associations";
import type { ValueOf } from "korvessa-utilities/constants/table";

/** A collection or its name; collections that refer to each other name each other. */
type Kept = Collection | string;

export type AttachOptions = Readonly<{
  /** The schema is for the documents that match; several schemas may be attached, each for its own. */
  selector?: Selector;
  /** Where the records of `hasOne` and `hasMany` are kept; with `CASCADE` they go with their owner. */
  associations?: Readonly<
    Record<string, Kept | Readonly<{ collection: Kept; onRemove: ValueOf<typeof ASSOCIATION_OPTION> }>>
  >;
  /** Rules read fields, and a record has those of its document: this makes no difference. */
  transform?: boolean;
}>;

type Attached = Readonly<{
  schema: Schema<object>;
  selector: Selector;
  isFor(document: Document): boolean;
  links: readonly Link[];
}>;

/** The records that a write carries for one association, each with an id. */
type Embedded = Readonly<{ link: Link; records: readonly Fields[] }>;

/** The records of one association that belong to a document alone. */
export type Owned = Readonly<{ link: Link; collection: Collection; documents: readonly Document[] }>;

const asList = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : [value]);

const cleaning = (options: WriteOptions, write: WriteKind): CleanOptions => ({
  write,
  filter: options["filter"] !== false,
  autoConvert: options["autoConvert"] !== false,
});

/**
 * A collection that stores only what its schema lets through.
 *
 * Options of a write: `filter`, `autoConvert` and `validate` turn a part of the schema's work off when they are
 * false, `bypassCollection2` all of it. `selector` holds fields that tell which of several schemas applies.
 * `assocScope` holds fields for the records that the write carries for its associations. Those are written and
 * removed with the option `inverseAssoc`, the name of the association.
 */
export class SchemaCollection extends Collection {
  readonly #attached: Attached[] = [];
  readonly #associated = new Map<string, Readonly<{ collection: Kept; isCascading: boolean }>>();

  attachSchema(schema: Schema<object>, { selector = {}, associations = {} }: AttachOptions = {}): void {
    const condition = compileSelector(selector);
    this.#attached.push({
      schema,
      selector,
      isFor: (document) => condition(document).matches,
      links: linksOf(schema),
    });
    // A schema for certain documents goes before one for all.
    this.#attached.sort(
      (one, other) => Object.keys(other.selector).length - Object.keys(one.selector).length,
    );
    for (const [name, entry] of Object.entries(associations)) {
      const isKept = typeof entry === "string" || entry instanceof Collection;
      const { collection, onRemove } = isKept
        ? { collection: entry, onRemove: ASSOCIATION_OPTION.NO_ACTION }
        : entry;
      this.#associated.set(name, { collection, isCascading: onRemove === ASSOCIATION_OPTION.CASCADE });
    }
  }

  /** The schema that describes a document; nothing when none is attached for it. */
  schemaOf(document: object): Schema<object> | undefined {
    return this.#attachedTo(document)?.schema;
  }

  /**
   * The fields of these documents that may leave the server for a kind of reader; nothing when they may not see
   * them. Of documents of several kinds they get what all their schemas let them see. The community's attributes of
   * these documents, if it has any, say which of their values visitors don't get.
   */
  readableFields(reader: Reader, attributes?: readonly ReadAttribute[]): FieldChoice | undefined {
    const choices = this.#attached.map(({ schema }) => readableFields(schema, reader, attributes));
    if (choices.length < 2) return choices[0];
    const isWithheldOnly = (choice: FieldChoice | undefined): boolean =>
      choice !== undefined && Object.values(choice).every((isKept) => !isKept);
    return choices.every(isWithheldOnly) ? Object.assign({}, ...choices) : undefined;
  }

  #attachedTo(document: object): Attached | undefined {
    const candidate = { _id: "", ...document };
    return this.#attached.find(({ isFor }) => isFor(candidate));
  }

  /** Refuses documents of a kind that no schema describes. */
  #requireAttached(document: object, { selector }: WriteOptions): Attached {
    const deciding: Fields = { ...document, ...(isFields(selector) && selector) };
    const attached = this.#attachedTo(deciding);
    if (attached) return attached;
    const [name = ""] = this.#attached.flatMap((each) => Object.keys(each.selector));
    throw new ValidationError([{ name, type: "notAllowed", value: deciding[name] }]);
  }

  #isFree(options: WriteOptions): boolean {
    return this.#attached.length === 0 || Boolean(options["bypassCollection2"]);
  }

  protected override add(document: NewDocument, options: WriteOptions): string {
    return this.#addChecked(document, options);
  }

  /** An upsert that inserts stores its document here: the layers above have seen it as an upsert. */
  #addChecked(document: NewDocument, options: WriteOptions): string {
    if (this.#isFree(options)) return super.add(document, options);
    const { schema, links } = this.#requireAttached(document, options);
    const { _id = newDocumentId(this._name), ...given } = document;
    const embedded = this.#embeddedIn(given, links);
    const cleaned = schema.clean(withRecords(given, embedded), cleaning(options, "insert"));
    if (options["validate"] !== false) schema.validate(cleaned, { write: "insert" });
    const stored = { ...cleaned, _id };
    if (embedded.length === 0) return super.add(stored, options);
    const write = () => {
      super.add(stored, options);
      this.#writeAssociated(embedded, _id, options);
      return _id;
    };
    return atomic(write, { mayRepeat: true });
  }

  protected override write(selector: Selector, modifier: Modifier, options: WriteOptions): UpdateResult {
    const [only, ...others] = this.#attached;
    if (!only || this.#isFree(options)) return super.write(selector, modifier, options);
    const isOneForAll = others.length === 0 && Object.keys(only.selector).length === 0;
    const isAlone = only.links.every(({ name }) => !modifier.$set?.[name]);
    if (isOneForAll && isAlone && !options.upsert)
      return super.write(selector, this.#clean(only, modifier, options), options);
    return atomic(() => this.#writeFound(selector, modifier, options), { mayRepeat: true });
  }

  /** For writes that depend on the documents which they change: on their kind, or on whether there are any. */
  #writeFound(selector: Selector, modifier: Modifier, options: WriteOptions): UpdateResult {
    const found = this.table.find({ selector, limit: options.multi ? 0 : 1 });
    if (found.length === 0 && options.upsert) {
      const document = documentForUpsert(selector, modifier, () => newDocumentId(this._name));
      const insertedId = this.#addChecked(document, options);
      return { numberAffected: 1, insertedId };
    }
    const groups = new Map<Attached, [Document, ...Document[]]>();
    for (const document of found) {
      const attached = this.#requireAttached({ ...document, ...modifier.$set }, options);
      const group = groups.get(attached);
      if (group) group.push(document);
      else groups.set(attached, [document]);
    }
    let numberAffected = 0;
    for (const [attached, documents] of groups) {
      const embedded = this.#embeddedIn(modifier.$set ?? {}, attached.links);
      const $set = withRecords(modifier.$set ?? {}, embedded);
      const cleaned = this.#clean(attached, { ...modifier, $set }, options);
      const chosen = { $and: [selector, { _id: { $in: documents.map(({ _id }) => _id) } }] };
      numberAffected += super.write(chosen, cleaned, { ...options, upsert: false }).numberAffected;
      this.#writeAssociated(embedded, documents[0]._id, options);
    }
    return { numberAffected };
  }

  #clean({ schema }: Attached, modifier: Modifier, options: WriteOptions): Modifier {
    const cleaned = schema.clean(modifier, { ...cleaning(options, "update"), isModifier: true });
    if (options["validate"] !== false) schema.validate(cleaned, { modifier: true, write: "update" });
    return cleaned;
  }

  /** New records get their ids here, so that their owner is stored with them, and before them. */
  #embeddedIn(fields: Fields, links: readonly Link[]): readonly Embedded[] {
    return links
      .filter(({ name }) => fields[name])
      .map((link) => ({
        link,
        records: asList(fields[link.name]).map((record) => {
          if (isFields(record))
            return { ...record, _id: idOf(record) ?? newDocumentId(this.#collectionOf(link.name)._name) };
          throw new ValidationError([{ name: link.name, type: "expectedType", value: record }]);
        }),
      }));
  }

  #writeAssociated(embedded: readonly Embedded[], owner: string, options: WriteOptions): void {
    for (const { link, records } of embedded) this.upsertManyAssoc(owner, records, link, options);
  }

  /** Writes the record that belongs to an association of the document. Answers its id. */
  upsertOneAssoc(
    selector: Selector | string,
    record: Fields,
    association: Association,
    options: WriteOptions = {},
  ): string {
    const [id = ""] = this.upsertManyAssoc(selector, [record], association, options);
    return id;
  }

  /**
   * Writes the records that belong to an association of the document: those that are there are updated, others
   * inserted. Answers their ids in the same order. A record of another community is refused.
   */
  upsertManyAssoc(
    selector: Selector | string,
    records: readonly Fields[],
    { name, inverse }: Association,
    { assocScope }: WriteOptions = {},
  ): string[] {
    const collection = this.#collectionOf(name);
    const [owner] = this.table.find({ selector: toSelector(selector), limit: 1 });
    const scope = isFields(assocScope) ? assocScope : {};
    const ids = records.map(idOf).filter((id) => id !== undefined);
    const found = ids.length > 0 ? collection.table.find({ selector: { _id: { $in: ids } } }) : [];
    const byId = new Map(found.map((document) => [document._id, document]));
    return records.map((given) => {
      const id = idOf(given);
      const present = id === undefined ? undefined : byId.get(id);
      const record = { ...scope, ...given };
      const { _id, ...fields } = {
        ...record,
        ...(inverse && owner && linkBack(collection, inverse, record, present, owner._id)),
      };
      if (!present)
        return collection.insert({ ...fields, ...(id !== undefined && { _id: id }) }, { inverseAssoc: name });
      if (!isOfCommunity(present, owner, scope))
        throw new MethodError("not-allowed", `A record of "${name}" belongs to another community`);
      // A list is written whole when one of its records changes: the others are left alone.
      if (Object.entries(fields).some(([field, value]) => !equalValues(value, present[field])))
        collection.update(present._id, { $set: fields }, { inverseAssoc: name });
      return present._id;
    });
  }

  #collectionOf(name: string): Collection {
    const kept = this.#associated.get(name)?.collection;
    if (kept === undefined) throw new Error(`A Collection for the '${name}' association must be attached`);
    return typeof kept === "string" ? getCollection(kept) : kept;
  }

  protected override erase(selector: Selector, options: WriteOptions): number {
    if (![...this.#associated.values()].some(({ isCascading }) => isCascading))
      return super.erase(selector, options);
    return atomic(() => {
      const owners = this.table.find({ selector });
      const count = super.erase(selector, options);
      for (const owner of owners)
        for (const { link, collection, documents } of this.ownedBy(owner)) {
          if (documents.length === 0) continue;
          collection.remove(
            { _id: { $in: documents.map(({ _id }) => _id) } },
            { ...options, inverseAssoc: link.name, communityId: owner["communityId"] },
          );
        }
      return count;
    });
  }

  /** The records that go with a document when it is removed, by their associations and in their order. */
  ownedBy(owner: Document): readonly Owned[] {
    const links = this.#attachedTo(owner)?.links ?? [];
    return links.flatMap((link) => {
      if (!this.#associated.get(link.name)?.isCascading) return [];
      const collection = this.#collectionOf(link.name);
      const ids = asList(owner[link.idField]).filter((id) => typeof id === "string");
      const present = ids.length > 0 ? collection.table.find({ selector: { _id: { $in: ids } } }) : [];
      const documents = ids.flatMap((id) => present.find(({ _id }) => _id === id) ?? []);
      return [{ link, collection, documents: documents.filter((record) => isOfCommunity(record, owner)) }];
    });
  }
}

/**
 * Whether an owner may change or remove a record that they refer to: one of their community, of themselves when they
 * are the community, or of none. The scope tells the community of an owner who names none.
 */
function isOfCommunity({ communityId }: Fields, owner: Fields | undefined, scope: Fields = {}): boolean {
  const community = owner?.["communityId"] ?? scope["communityId"] ?? owner?._id;
  return communityId === undefined || communityId === null || communityId === community;
}

/** The field by which an associated record refers back to its owner. */
function linkBack(
  collection: Collection,
  inverse: string,
  record: Fields,
  present: Fields | undefined,
  owner: string,
): Fields {
  const schema =
    collection instanceof SchemaCollection ? collection.schemaOf({ ...present, ...record }) : undefined;
  const link = schema && linksOf(schema).find(({ name }) => name === inverse);
  if (!link?.isMany) return { [link?.idField ?? `${inverse}Id`]: owner };
  const ids = asList(record[link.idField] ?? present?.[link.idField] ?? []);
  return { [link.idField]: ids.includes(owner) ? ids : [...ids, owner] };
}

/** The fields with the records that have got their ids. */
const withRecords = (fields: Fields, embedded: readonly Embedded[]): Fields => ({
  ...fields,
  ...Object.fromEntries(
    embedded.map(({ link: { name, isMany }, records }) => [name, isMany ? records : records[0]]),
  ),
});
