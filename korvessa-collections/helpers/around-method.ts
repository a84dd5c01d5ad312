import type { ClassOf } from "korvessa-collections/helpers/mix";

/** Gives the result of the method beneath, for these arguments or for others. */
type Call = (given: readonly unknown[]) => unknown;

/** A class whose method of that name goes through a function. Types stay as they are. */
export function aroundMethod<Base extends ClassOf<object>>(
  base: Base,
  name: string,
  around: (self: object, given: readonly unknown[], call: Call) => unknown,
): Base {
  const beneath: unknown = Reflect.get(base.prototype, name);
  if (typeof beneath !== "function") throw new Error(`There is no method "${name}" to work around`);
  const layer = class AroundMethod extends base {};
  Object.defineProperty(layer.prototype, name, {
    configurable: true,
    writable: true,
    value(this: object, ...given: unknown[]): unknown {
      return around(this, given, (others) => Reflect.apply(beneath, this, others));
    },
  });
  return layer;
}
