import type { FieldError } from "korvessa-platform/errors";
import { Check } from "korvessa-platform/schema/check";
import { clean } from "korvessa-platform/schema/clean";
import { Any, type FieldType, Integer, OneOf } from "korvessa-platform/schema/field-types";
import type {
  CheckOptions,
  CleanOptions,
  Definition,
  Field,
  FieldOptions,
  Schema,
} from "korvessa-platform/schema/schema";

/** One of the types that a field may have. "Any" stands for all that lies inside a free object. */
export type Kind =
  | Readonly<{ name: "String" | "Number" | "Integer" | "Boolean" | "Date" | "Any" }>
  | Readonly<{ name: "Array"; item: FieldNode }>
  | Readonly<{ name: "Object"; shape: Shape; isSchema: boolean }>;

export type FieldNode = Readonly<{
  options: FieldOptions;
  kinds: readonly [Kind, ...Kind[]];
  /** Whether rules look at the fields around. */
  hasRules: boolean;
}>;

/** The fields of an object; in a free one everything is allowed. */
export type Shape = Readonly<{
  fields: ReadonlyMap<string, FieldNode>;
  /** Those fields whose absence may be wrong. */
  demanding: readonly (readonly [string, FieldNode])[];
  isFree: boolean;
}>;

/** A field with something to do whenever a document is cleaned, wherever it stands in the schema. */
export type Placed = Readonly<{
  /** The way to it, on which "$" stands for each element of a list. */
  names: readonly string[];
  options: FieldOptions;
  /** How many of the names lead to the schema that describes the field: its rules see what is inside. */
  base: number;
}>;

/** Fields of the same object that follow each other. */
export type Siblings = Readonly<{ parent: readonly string[]; fields: readonly Placed[] }>;

type Branch = Readonly<{ field: Field; inside: Map<string, Branch> }>;
type SingleType = Exclude<FieldType, OneOf<readonly FieldType[]>>;

/** The dotted names of a definition as a tree. */
function branchesOf(definition: Definition): Branch["inside"] {
  const root: Branch["inside"] = new Map();
  for (const [path, field] of Object.entries(definition)) {
    const names = path.split(".");
    const last = names.pop() ?? "";
    let inside = root;
    for (const name of names) {
      const branch = inside.get(name);
      if (!branch) throw new Error(`The schema describes "${path}" but not "${names.join(".")}"`);
      ({ inside } = branch);
    }
    inside.set(last, { field, inside: new Map() });
  }
  return root;
}

const isOptions = (field: Field): field is Exclude<Field, FieldType> =>
  typeof field === "object" && "type" in field;

const typeOf = (field: Field): FieldType => (isOptions(field) ? field.type : field);

const typesOf = (type: FieldType): readonly SingleType[] =>
  type instanceof OneOf ? type.types.flatMap(typesOf) : [type];

const schemasOf = (field: Field): readonly Schema<object>[] =>
  typesOf(typeOf(field)).filter((type) => typeof type === "object");

const nodesOf = (branches: Branch["inside"], path: string): Map<string, FieldNode> =>
  new Map([...branches].map(([name, branch]) => [name, nodeOf(branch, path + name)]));

function shapeOf(fields: ReadonlyMap<string, FieldNode>, isFree: boolean): Shape {
  const demanding = [...fields].filter(([, { options, hasRules }]) => options.optional !== true || hasRules);
  return { fields, demanding, isFree };
}

function kindOf(type: SingleType, { inside }: Branch, path: string, blackbox = false): Kind {
  if (type === String) return { name: "String" };
  if (type === Number) return { name: "Number" };
  if (type === Integer) return { name: "Integer" };
  if (type === Boolean) return { name: "Boolean" };
  // Tests with a clock of their own put another class in the place of `Date`.
  if (typeof type === "function" && "getTime" in type.prototype) return { name: "Date" };
  if (type === Any) return { name: "Any" };
  if (type === Array) {
    const item = inside.get("$");
    if (!item) throw new Error(`The schema does not say what the list "${path}" holds: add "${path}.$"`);
    return { name: "Array", item: nodeOf(item, `${path}.$`) };
  }
  const isSchema = typeof type === "object";
  const fields = new Map([...(isSchema ? type.compiled.shape.fields : []), ...nodesOf(inside, `${path}.`)]);
  // An object without described fields holds anything; a schema without fields describes an empty one.
  const isFree = blackbox || (fields.size === 0 && !isSchema);
  return { name: "Object", shape: shapeOf(fields, isFree), isSchema };
}

function nodeOf(branch: Branch, path: string): FieldNode {
  const options: FieldOptions = isOptions(branch.field) ? branch.field : {};
  const types = typesOf(typeOf(branch.field));
  const [first, ...others] = types.map((type) => kindOf(type, branch, path, options.blackbox));
  if (!first) throw new Error(`The field "${path}" has no type`);
  const { custom, exclusiveWith, mustComeAfter } = options;
  const hasRules = [custom, exclusiveWith, mustComeAfter].some((rule) => rule !== undefined);
  return { options, kinds: [first, ...others], hasRules };
}

/** Parents before what is inside them; at the same depth in the order in which the fields were declared. */
function placedOf(definition: Definition): readonly Placed[] {
  const fields = Object.entries(definition).map(([path, field]) => ({ names: path.split("."), field }));
  const own = fields.map(({ names, field }) => ({ names, options: isOptions(field) ? field : {}, base: 0 }));
  const inner = fields.flatMap(({ names: outer, field }) =>
    schemasOf(field)
      .flatMap(({ compiled }) => compiled.placed)
      .map(({ names, options, base }) => ({
        names: [...outer, ...names],
        options,
        base: outer.length + base,
      })),
  );
  return [...own, ...inner].toSorted((one, other) => one.names.length - other.names.length);
}

function siblingsOf(placed: readonly Placed[]): readonly Siblings[] {
  const groups: { parent: readonly string[]; fields: Placed[] }[] = [];
  for (const field of placed) {
    const parent = field.names.slice(0, -1);
    const last = groups.at(-1);
    if (last?.parent.join(".") === parent.join(".")) last.fields.push(field);
    else groups.push({ parent, fields: [field] });
  }
  return groups;
}

/** A definition in the form in which documents are cleaned and checked with it. */
export class Compiled {
  readonly shape: Shape;
  readonly placed: readonly Placed[];
  /** Fields with an automatic or a default value. */
  readonly automatic: readonly Placed[];
  readonly automaticSiblings: readonly Siblings[];
  /** Fields that a write carries and the stored document does not. */
  readonly virtual: readonly Placed[];
  readonly readOnly: readonly Placed[];

  constructor(definition: Definition) {
    this.shape = shapeOf(nodesOf(branchesOf(definition), ""), false);
    this.placed = placedOf(definition);
    this.automatic = this.placed.filter(
      ({ options }) => options.autoValue !== undefined || options.defaultValue !== undefined,
    );
    this.automaticSiblings = siblingsOf(this.automatic);
    this.virtual = this.placed.filter(({ options }) => options.virtual);
    this.readOnly = this.placed.filter(({ options }) => options.readOnly);
  }

  clean(value: object, options: CleanOptions): Record<string, unknown> {
    return clean(this, value, options);
  }

  errors(value: object, options: CheckOptions): readonly FieldError[] {
    return new Check(this.shape, value, options).errors;
  }
}
