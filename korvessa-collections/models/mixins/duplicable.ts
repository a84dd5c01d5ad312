import { clone, type Fields } from "korvessa-platform/ejson";
import { randomId } from "korvessa-platform/random";
import type { ClassOf } from "korvessa-collections/helpers/mix";
import { memberOf } from "korvessa-utilities/common/operation";
import { omit } from "korvessa-vendor/lodash";

/** A copy on its way into the collection. */
export type Duplicate = Fields & { _id: string };

/** Records of which a copy can be stored. A class whose copies need more work defines `duplicate` itself. */
export const duplicable = <Base extends ClassOf<{ _id: string }>>(base: Base) =>
  class Duplicable extends base {
    duplicate(_copy?: unknown, options: Readonly<Fields> = {}): Duplicate {
      const fields: Fields = clone(Object.fromEntries(Object.entries(this)));
      const copy = { ...omit(fields, "createdAt", "updatedAt", "isSample"), _id: randomId() };
      const beneath: unknown = memberOf(base.prototype, "duplicate");
      return typeof beneath === "function" ? Reflect.apply(beneath, this, [copy, options]) : copy;
    }
  };
