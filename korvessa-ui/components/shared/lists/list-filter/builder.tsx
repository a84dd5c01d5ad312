/*
 * Draws the form for a saved filter and checks it before it is sent. The form library holds the
 * values; `FilterBuilder` reads `searchBy` and `disjunctive` back from it, so that the rows and
 * the match switch follow what is entered. Rules and sorts are drawn by their own components, each
 * inside a `FieldArray` that supplies the rows. On submit the values pass `validateFilter` first,
 * and `onSave` is reached when it finds nothing missing.
 */
import { Field } from "korvessa-ui/components/forms/field";
import { LabeledText } from "korvessa-ui/components/forms/formatted/labeled/text";
import type { MappedAttribute } from "korvessa-ui/components/shared/lists/attributes-helpers";
import { ListFilterBuilderRules } from "korvessa-ui/components/shared/lists/list-filter/rules";
import type { Rule } from "korvessa-ui/components/shared/lists/list-filter/rules";
import { ListFilterBuilderSortBy } from "korvessa-ui/components/shared/lists/list-filter/sort-by";
import { MatchSwitch } from "korvessa-ui/components/shared/lists/match-switch";
import { withReduxForm } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import { useFormValue } from "korvessa-ui/hooks/use-form-value";
import { clsx } from "korvessa-vendor/clsx";
import { FieldArray } from "korvessa-vendor/react-final-form";

/** A saved filter as its form holds it. */
export type FilterForm = Readonly<{
  name?: string | null;
  disjunctive?: boolean | null;
  searchBy?: readonly Rule[];
  sortBy?: readonly Readonly<{ field?: string | null; order?: unknown }>[];
}>;

type Props = FormProps<FilterForm> &
  Readonly<{
    attributes: readonly MappedAttribute[];
    /**
     * When false, the fields, Unset and Save are disabled, but Cancel still works so that a reader
     * can leave the form.
     */
    canChange?: boolean | undefined;
    /**
     * Decides whether Unset is offered, since a filter that has not been saved has nothing to
     * unset.
     */
    isSaved: boolean;
    onSave: (values: FilterForm) => unknown;
    onUnset: () => void;
    onCancel: () => void;
  }>;

/**
 * The value is compared with null instead of tested for truth, because `false` is a proper answer
 * to a yes-or-no question and 0 a proper number. Null and undefined both count as missing.
 */
const isRule = (rule: Rule): boolean => Boolean(rule.fieldKey && rule.comparator) && rule.value != null;

/** Says what is missing before the filter is sent. */
const validateFilter = ({ name, searchBy = [] }: FilterForm) => ({
  ...(!name?.trim() && { name: "Give the filter a name" }),
  ...(!searchBy.every(isRule) && {
    searchBy: searchBy.map((rule) =>
      isRule(rule) ? undefined : { value: "Complete the rule or remove it" },
    ),
  }),
});

/** Where administrators make the rules of a list's filter. */
function FilterBuilder({ attributes, canChange = true, isSaved, onSave, onUnset, onCancel, ...form }: Props) {
  // The form's value is untyped and may be absent, so whatever is not an array counts as no rules.
  const rules = useFormValue("searchBy");
  const searchBy: readonly Rule[] = Array.isArray(rules) ? rules : [];
  const isAny = useFormValue("disjunctive") === true;
  // Shared by the form's own submit event and the `onSubmit` given to the rules, so that sending
  // from within a value field passes the same validation as the Save button.
  const submit = form.handleSubmit(onSave);
  return (
    <form
      className={clsx("collections-filter", searchBy.length > 1 && "m-multiple-rules")}
      onSubmit={submit}
      noValidate
    >
      <div className="collections-filter_header">
        <Field
          name="name"
          className="collections-filter_name"
          component={LabeledText}
          label="Name of the filter"
          disabled={!canChange}
        />
        <MatchSwitch
          className="collections-filter_combine"
          label="Which rules must match"
          isAny={isAny}
          disabled={!canChange}
          onChange={(any) => form.change("disjunctive", any)}
        />
      </div>
      <div className="collections-filter_rules">
        <FieldArray name="searchBy">
          {({ fields }) => (
            <ListFilterBuilderRules
              {...{ fields, searchBy, attributes, canChange }}
              change={form.change}
              onSubmit={() => submit()}
            />
          )}
        </FieldArray>
        <FieldArray name="sortBy">
          {({ fields }) => <ListFilterBuilderSortBy {...{ fields, attributes, canChange }} />}
        </FieldArray>
      </div>
      <div className="collections-filter_footer">
        {isSaved && (
          <button
            type="button"
            className="button m-small m-outline-danger"
            disabled={!canChange}
            onClick={onUnset}
          >
            Unset
          </button>
        )}
        <button type="button" className="button m-small m-outline" onClick={onCancel}>
          Cancel
        </button>
        <button type="submit" className="button m-small" disabled={!canChange || form.submitting}>
          Save
        </button>
      </div>
    </form>
  );
}

/**
 * Errors for rules keep the positions of the rules: if the second of three is incomplete, the list
 * is undefined, message, undefined, and the message lands on the value of the second row. When all
 * are complete the `searchBy` key is left out altogether, since its presence would count as an
 * error.
 */
export default withReduxForm<FilterForm>({ form: "listFilter", validate: validateFilter })(FilterBuilder);
