type Values = Record<string, unknown>;

/** Makes a value from the values of its dependencies, in their order. */
type Make = (...dependencies: never[]) => unknown;

type Recipe = Readonly<{ dependencies: readonly string[]; make: (...dependencies: unknown[]) => unknown }>;

/** Changes the built document, or answers another one that takes its place. */
export type AfterBuild = (document: Values, options: Values) => Values | void;

const isMake = (value: unknown): value is Recipe["make"] => typeof value === "function";

function recipe(given: readonly unknown[]): Recipe {
  const [first, second] = given;
  if (Array.isArray(first) && isMake(second)) return { dependencies: first.map(String), make: second };
  return { dependencies: [], make: isMake(first) ? first : () => first };
}

/**
 * A recipe for documents. Its attributes become the document's fields, its options parameterise a build; both
 * are fixed values or made from others. Steps run on the finished document.
 */
export class Factory {
  readonly #attributes = new Map<string, Recipe>();
  readonly #options = new Map<string, Recipe>();
  readonly #steps: AfterBuild[] = [];

  get attributeNames(): readonly string[] {
    return [...this.#attributes.keys()];
  }

  get optionNames(): readonly string[] {
    return [...this.#options.keys()];
  }

  get steps(): readonly AfterBuild[] {
    return this.#steps;
  }

  /**
   * Defines a field: `attr("size", 3)`, `attr("id", () => randomId())` or, from others,
   * `attr("name", ["first", "last"], (first, last) => …)`. An option comes before an attribute of the same
   * name. An attribute that names itself sees the given value, and is made even when one is given.
   */
  attr(name: string, value?: unknown): this;
  attr(name: string, dependencies: readonly string[], make: Make): this;
  attr(name: string, ...given: readonly unknown[]): this {
    this.#attributes.set(name, recipe(given));
    return this;
  }

  /** Defines an option and its default, in the same ways; its dependencies are other options. */
  option(name: string, value?: unknown): this;
  option(name: string, dependencies: readonly string[], make: Make): this;
  option(name: string, ...given: readonly unknown[]): this {
    this.#options.set(name, recipe(given));
    return this;
  }

  after(step: AfterBuild): this {
    if (!this.#steps.includes(step)) this.#steps.push(step);
    return this;
  }

  /** Takes over what the other factory defines, in the place of what has the same name here. */
  extend(other: Factory): this {
    for (const [name, definition] of other.#attributes) this.#attributes.set(name, definition);
    for (const [name, definition] of other.#options) this.#options.set(name, definition);
    for (const step of other.#steps) this.after(step);
    return this;
  }

  build(attributes: Values = {}, options: Values = {}): Values {
    const allOptions = resolve(this.#options, options, () => undefined);
    const document = resolve(this.#attributes, attributes, (name) =>
      name in allOptions ? { value: allOptions[name] } : undefined,
    );
    return this.#steps.reduce((built, step) => step(built, allOptions) ?? built, document);
  }

  /** The same document. Holders of nested documents call it where each of them is to be created on its own. */
  create(attributes: Values = {}, options: Values = {}): Values {
    return this.build(attributes, options);
  }
}

/** Makes all values, each after those that it depends on and once only. */
function resolve(
  recipes: ReadonlyMap<string, Recipe>,
  given: Values,
  elsewhere: (name: string) => { value: unknown } | undefined,
): Values {
  const made: Values = { ...given };
  const done = new Set(Object.keys(given).filter((name) => !recipes.get(name)?.dependencies.includes(name)));

  const valueOf = (name: string, chain: readonly string[]): unknown => {
    const definition = recipes.get(name);
    if (done.has(name) || !definition) return made[name];
    if (chain.includes(name)) throw new Error(`Dependency cycle: ${[...chain, name].join(" -> ")}`);
    const dependencies = definition.dependencies.map((dependency) => {
      const other = elsewhere(dependency);
      if (other) return other.value;
      return dependency === name ? given[name] : valueOf(dependency, [...chain, name]);
    });
    made[name] = definition.make(...dependencies);
    done.add(name);
    return made[name];
  };

  for (const name of recipes.keys()) valueOf(name, []);
  return made;
}
