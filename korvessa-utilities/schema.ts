import { oneOf } from "korvessa-platform/schema/schema";
import type { FieldOptions, OptionalIn } from "korvessa-platform/schema/schema";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";

type Optional<Options> = { readonly optional: OptionalIn<Options, true> };

/** A field that is optional unless the options say otherwise; they are laid over its type and pattern. */
function field<const Base extends object>(base: Base) {
  function build(): Base & { readonly optional: true };
  function build<const Options extends FieldOptions>(options: Options): Base & Options & Optional<Options>;
  function build(options: FieldOptions = {}): object {
    return { ...base, ...options, optional: options.optional ?? true };
  }
  return build;
}

/** The same, but of the options it takes nothing except whether it is optional. */
function plainField<const Base extends object>(base: Base) {
  function build(): Base & { readonly optional: true };
  function build<const Options extends FieldOptions>(options: Options): Base & Optional<Options>;
  function build({ optional = true }: FieldOptions = {}): object {
    return { ...base, optional };
  }
  return build;
}

const anything = { type: oneOf(Object, Number, Boolean, String), blackbox: true } as const;

function anyField(): typeof anything;
function anyField<const Options extends FieldOptions>(options: Options): typeof anything & Options;
function anyField(options: FieldOptions = {}): object {
  return { ...anything, ...options };
}

/** Short ways to describe a schema's fields: `{ name: Fields.String({ optional: false }), size: Fields.Number() }`. */
export const Fields = {
  Id: field({ type: String, regEx: RegEx.Id }),
  Boolean: plainField({ type: Boolean }),
  String: field({ type: String }),
  URL: plainField({ type: String, regEx: RegEx.Url }),
  Number: field({ type: Number }),
  Date: field({ type: Date }),
  Object: field({ type: Object }),
  /** An object of any content, a number, a boolean or a text; required unless the options say otherwise. */
  Any: anyField,
};
