/*
 * Links a form to the store under a name, so that an action can change a field and a selector can
 * read the form's state.
 */
import { useEffect } from "korvessa-vendor/react";
import { Field, Form, nameForm, useForm } from "korvessa-vendor/react-final-form";
import { actions } from "korvessa-vendor/react-final-form/actions";
import { useDispatch, useSelector } from "korvessa-vendor/react-redux";
import type { FormsState } from "korvessa-vendor/react-final-form/reducer";

const NAME = "trial";

/**
 * Draws nothing; it stands inside the form because useForm needs the form around it.
 */
function Named() {
  const form = useForm();
  // What nameForm returns becomes the effect's cleanup.
  useEffect(() => nameForm(NAME, form), [form]);
  return null;
}

export default function Trial() {
  const dispatch = useDispatch();
  // The store may have no entry under this name yet, as the form is named only after the first
  // render.
  const isDirty = useSelector(({ form }: { form: FormsState }) => form[NAME]?.dirty);
  return (
    <Form onSubmit={() => undefined}>
      {() => (
        <>
          <Named />
          <Field name="person.name" component="input" />
          <button type="button" onClick={() => dispatch(actions.change(NAME, "person.name", "Ada"))}>
            Fill in
          </button>
          <output>{isDirty ? "changed" : "as it was"}</output>
        </>
      )}
    </Form>
  );
}
