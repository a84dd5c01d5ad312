import type { FormApi } from "final-form";
import { isSame } from "./changes";

const keptIn = new WeakMap<FormApi, Set<string>>();

/**
 * Lets a form remember a field that leaves the page. The form library would set it back to its initial value when it
 * returns: whoever goes to another tab of a form would lose what they have typed. To be called before the field
 * registers.
 */
export function keepField(form: FormApi, name: string): void {
  const kept = keptIn.get(form) ?? new Set();
  keptIn.set(form, kept);
  if (kept.has(name) && form.getFieldState(name)) return;
  kept.add(name);
  form.registerField(name, () => undefined, {}, { isEqual: isSame, silent: true });
}
