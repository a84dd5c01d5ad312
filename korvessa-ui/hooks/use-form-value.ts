import { useCallback, useSyncExternalStore } from "korvessa-vendor/react";
import { getIn, useForm } from "korvessa-vendor/react-final-form";

/** The value that a field of the form around has now. */
export function useFormValue(field: string): unknown {
  const form = useForm();
  const follow = useCallback((notify: () => void) => form.subscribe(notify, { values: true }), [form]);
  return useSyncExternalStore(follow, () => getIn(form.getState().values, field));
}
