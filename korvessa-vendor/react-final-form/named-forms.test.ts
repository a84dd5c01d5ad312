/*
 * Runs a real store and a real form together: actions go through the middleware to the form, and
 * the form's flags come back as reports to the reducer. The steps build on each other, so their
 * order matters.
 */
import { expect, test } from "vitest";
import { createForm, formMiddleware, nameForm, unsetDirtyState } from "korvessa-vendor/react-final-form";
import { actions } from "korvessa-vendor/react-final-form/actions";
import { reducer } from "korvessa-vendor/react-final-form/reducer";
import { applyMiddleware, combineReducers, createStore } from "korvessa-vendor/redux";

test("store actions reach a form by its name, and the store hears of its state", () => {
  const store = createStore(combineReducers({ form: reducer }), undefined, applyMiddleware(formMiddleware));
  const form = createForm<Record<string, unknown>>({
    onSubmit: () => undefined,
    initialValues: { name: "a", age: 1 },
  });
  // The form library works out `dirty` from registered fields, so without this the change below
  // would not be reported.
  for (const field of ["name", "age"] as const) form.registerField(field, () => undefined, {});
  const leave = nameForm("profile", form);
  const values = () => form.getState().values;

  store.dispatch(actions.change("profile", "name", "b"));
  store.dispatch(actions.change("other", "name", "c"));
  expect(store.getState().form).toMatchObject({ profile: { dirty: true } });
  // `name` differs from its initial "a" and is put back as "b"; `age` was untouched and takes the
  // new 2.
  store.dispatch(actions.initialize("profile", { name: "x", age: 2 }, true));
  expect(values()).toEqual({ name: "b", age: 2 });
  store.dispatch(actions.reset("profile"));
  expect(values()).toEqual({ name: "x", age: 2 });
  expect(store.getState().form).toMatchObject({ profile: { dirty: false } });

  const before = store.getState();
  expect(store.dispatch(unsetDirtyState("profile"))).toEqual({
    type: "@@redux-form/UNSET-DIRTY-STATE",
    meta: { form: "profile" },
  });
  // The very same object: no slice changed, so `combineReducers` returns the state it was given.
  expect(store.getState()).toBe(before);
  leave();
  expect(store.getState().form).toEqual({});
});
