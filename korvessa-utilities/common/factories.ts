import { Factory } from "korvessa-vendor/factory";

/** A new factory that takes over what the given ones define; of equal names the later one's holds. */
export const defineFactory = (...parents: readonly Factory[]): Factory =>
  parents.reduce((factory, parent) => factory.extend(parent), new Factory());

/** A new factory that builds what the given one does, with these attributes. */
export const withAttributes = (factory: Factory, attributes: Readonly<Record<string, unknown>>): Factory =>
  Object.entries(attributes).reduce((made, [name, value]) => made.attr(name, value), defineFactory(factory));

const containsInOrder = (names: readonly unknown[], wanted: readonly unknown[]): boolean => {
  let next = 0;
  for (const name of names) if (next < wanted.length && name === wanted[next]) next++;
  return next === wanted.length;
};

/** True when the first factory has all options, attributes and after-build steps of the second, in their order. */
export const hasFactory = (a: Factory, b: Factory): boolean =>
  containsInOrder(a.optionNames, b.optionNames) &&
  containsInOrder(a.attributeNames, b.attributeNames) &&
  containsInOrder(a.steps, b.steps);
