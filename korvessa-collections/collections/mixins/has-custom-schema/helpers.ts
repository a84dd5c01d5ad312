import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { Schema, schema } from "korvessa-platform/schema/schema";
import { fromJSON } from "korvessa-schema/utils/persistence";
import { Cache } from "korvessa-utilities/common/cache";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { omit, partition, pick } from "korvessa-vendor/lodash";

type Enforcement = Readonly<{
  /** Asks for the values that the community wants of everybody; else they may be missing. */
  validateRequiredDynamicAttributes?: boolean | undefined;
}>;

type Described = Readonly<{ collectionName: string | null; communityId: unknown; schema?: Schema<object> }>;

/** Schemas are made once for each set of attributes, however many records are written. */
const made = new WeakMap<Schema<object>, Cache<Schema<object>>>();

const EMPTY = schema({});

function requiredField({ definition }: Schema<object>, name: string): Schema<object> {
  const field = definition[name];
  if (field === undefined) return EMPTY;
  const options = typeof field === "object" && "type" in field ? field : { type: field };
  return new Schema({ [name]: { ...options, optional: false } });
}

/** What a record of a community may hold: the fields that all have, and those that the community has added. */
export function getDynamicAttributesSchema({
  collectionName,
  communityId,
  schema: base = EMPTY,
  validateRequiredDynamicAttributes = false,
}: Described & Enforcement): Schema<object> {
  if (!communityId) throw new Error("communityId is required");
  if (!collectionName) throw new Error("collectionName is required");
  const attributes = getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES)
    .table.find({ selector: { communityId, collectionName } })
    .map(({ name, type, optional, defaultValue }) => ({
      name: String(name),
      type: typeof type === "string" ? type : undefined,
      optional: !validateRequiredDynamicAttributes || optional === true,
      defaultValue: defaultValue ?? undefined,
    }));
  const schemas = made.get(base) ?? new Cache<Schema<object>>({ keyPrefix: "custom-schema", size: 100 });
  made.set(base, schemas);
  const known = schemas.get(attributes);
  if (known) return known;
  // What all records have keeps its type; a community only says whether it may be missing.
  const [shared, own] = partition(attributes, ({ name }) => Object.hasOwn(base.definition, name));
  const required = shared.filter(({ optional }) => !optional).map(({ name }) => requiredField(base, name));
  const described = required.reduce((all, field) => all.extend(field), base.extend(fromJSON(own)));
  schemas.set(attributes, described);
  return described;
}

/** Cleans and checks records, or changes to them, by one schema. */
export const validatorOf =
  (described: Schema<object>) =>
  (value: object, { modifier = false }: Readonly<{ modifier?: boolean }> = {}): Fields => {
    const cleaned = described.clean(value, { isModifier: modifier });
    described.validate(omit(cleaned, "_id"), { modifier });
    return { ...cleaned, ...pick(value, "_id") };
  };

/** The same as they are written or come from a form, by what the community's records may hold at that moment. */
export const createValidator =
  (
    collectionName: string | null,
    communityId: unknown,
    base: Schema<object>,
    enforcement: Enforcement = {},
  ): ReturnType<typeof validatorOf> =>
  (value, options) =>
    validatorOf(getDynamicAttributesSchema({ collectionName, communityId, schema: base, ...enforcement }))(
      value,
      options,
    );
