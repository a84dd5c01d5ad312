import "imports/startup/server/modules";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { findMethod, methodNames } from "korvessa-platform/methods/registry";
import { findPublication, publicationNames } from "korvessa-platform/publications/publish";
import type { FieldNode, Shape } from "korvessa-platform/schema/compile";
import { Id, Schema } from "korvessa-platform/schema/schema";

/** What a value may be, as plain data: another process makes values of it. */
export type Form =
  | Readonly<{ isId: true }>
  | Readonly<{ text: number }>
  | Readonly<{ list: Form; most: number }>
  | Readonly<{ fields: Readonly<Record<string, Form>> }>
  | Readonly<{ value: unknown }>;

/** What the server offers, and what can be said to it. */
export type Offers = Readonly<{
  methods: Readonly<Record<string, Form>>;
  publications: readonly string[];
  /** Queries of all collections read these; each publication leaves aside what it does not know. */
  terms: Readonly<Record<string, Form>>;
}>;

/** In characters: no call has a longer text. */
const LONGEST_TEXT = 100_000;
const ENDLESS = 1_000_000;

function formOf({ options, kinds: [kind] }: FieldNode): Form {
  const { allowedValues, max, maxCount, regEx } = options;
  if (allowedValues) return { value: allowedValues[0] };
  if (regEx === Id.regEx) return { isId: true };
  switch (kind.name) {
    case "String":
      return { text: typeof max === "number" ? max : LONGEST_TEXT };
    case "Array":
      return { list: formOf(kind.item), most: maxCount ?? ENDLESS };
    case "Object":
      return fieldsOf(kind.shape);
    case "Boolean":
      return { value: true };
    case "Date":
      return { value: new Date() };
    default:
      return { value: typeof max === "number" ? max : 1 };
  }
}

/** What a document has that is given as it is. */
const OF_DOCUMENTS = ["name", "description", "body"];

const fieldsOf = ({ fields, isFree }: Shape): Form =>
  isFree
    ? { fields: Object.fromEntries(OF_DOCUMENTS.map((name) => [name, { text: LONGEST_TEXT }])) }
    : { fields: Object.fromEntries([...fields].map(([name, node]) => [name, formOf(node)])) };

const FOUND = new Error("The schema is found");

/** The schemas that a piece of work checks something with; with `isEnough` it ends at the first one. */
async function schemasIn(work: () => unknown, isEnough = false): Promise<readonly Schema<object>[]> {
  const seen = new Set<Schema<object>>();
  const own = ["clean", "errors"].map(
    (name) => [name, Object.getOwnPropertyDescriptor(Schema.prototype, name) ?? {}] as const,
  );
  for (const [name, { value, ...others }] of own)
    Object.defineProperty(Schema.prototype, name, {
      ...others,
      value(this: Schema<object>, ...given: unknown[]): unknown {
        seen.add(this);
        if (isEnough) throw FOUND;
        return Reflect.apply(value, this, given);
      },
    });
  try {
    await work();
  } catch {
    // Who asks for nothing in particular may be refused. What was asked by then counts.
  } finally {
    for (const [name, descriptor] of own) Object.defineProperty(Schema.prototype, name, descriptor);
  }
  return [...seen];
}

/** Looks through all methods and publications of this process, on an open store. */
export async function findOffers(scope: Fields): Promise<Offers> {
  const connection = {
    id: "",
    clientAddress: "",
    httpHeaders: { host: "localhost" },
    close() {},
    onClose() {},
  };
  const caller = { userId: null, connection, isSimulation: false, setUserId() {}, unblock() {}, added() {} };
  const methods: Record<string, Form> = {};
  for (const name of methodNames()) {
    const call = () => Reflect.apply(findMethod(name) ?? (() => {}), caller, [{}]);
    const [schema] = await schemasIn(call, true);
    if (schema) methods[name] = fieldsOf(schema.compiled.shape);
  }
  const publications = publicationNames();
  const asked = await schemasIn(async () => {
    for (const name of publications)
      try {
        await Reflect.apply(findPublication(name) ?? (() => {}), caller, [scope]);
      } catch {
        // As above.
      }
  });
  const terms = asked.map(({ compiled }) => fieldsOf(compiled.shape)).map((form) => Object(form).fields);
  return { methods, publications, terms: Object.assign({}, ...terms.filter(isFields)) };
}
