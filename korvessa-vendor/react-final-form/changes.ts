import type { FormApi } from "final-form";
import { isEqual, isPlainObject, union } from "korvessa-vendor/lodash";

const isNothing = (value: unknown): boolean => value == null || value === "";

/** A text that was typed and deleted again is no change, whatever the form has had in its place. */
export const isSame = (a: unknown, b: unknown): boolean => (isNothing(a) && isNothing(b)) || isEqual(a, b);

type Change = readonly [field: string, value: unknown];

const isObject = (value: unknown): value is Record<string, unknown> => isPlainObject(value);

function compare(now: unknown, before: unknown, path: readonly string[]): readonly Change[] {
  if (!isObject(now) || !(isObject(before) || isNothing(before)))
    return isSame(now, before) ? [] : [[path.join("."), now]];
  const old = isObject(before) ? before : {};
  return union(Object.keys(now), Object.keys(old)).flatMap((name) =>
    compare(now[name], old[name], [...path, name]),
  );
}

/** What differs from the form's initial values, also in fields that are not on the page at the moment. */
export function changesIn(form: FormApi): readonly Change[] {
  const { values, initialValues } = form.getState();
  return compare(values, initialValues ?? {}, []);
}

/** Gives a form new initial values. With `keepDirty` what somebody has changed stays. */
export function initialize(form: FormApi, values: object, keepDirty = false): void {
  const changes = keepDirty ? changesIn(form) : [];
  form.batch(() => {
    form.initialize(values);
    for (const [field, value] of changes) form.change(field, value);
  });
}
