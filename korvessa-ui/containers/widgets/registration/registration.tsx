/*
 * Lets a member complete their profile and register. The form starts from the stored profile and
 * labels, overlaid with a draft kept from an earlier load. On submit the profile is saved, the
 * member is registered, the draft is dropped and the member is sent on. The composers run in that
 * order of need: person, attributes and labels before the first values, and the form before the
 * submit handler that uses it.
 */
import appActions from "korvessa-ui/actions/app-actions";
import { toFormValues } from "korvessa-ui/components/forms/helpers/labels";
import {
  existingLabelIds,
  updatedLabels,
} from "korvessa-ui/components/forms/helpers/labels/from-form-values";
import type { LabelFormValues } from "korvessa-ui/components/forms/helpers/labels/from-form-values";
import { RegistrationWidget } from "korvessa-ui/components/widgets/registration/registration";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import { returnToAware } from "korvessa-ui/composers/return-to-aware/return-to-aware";
import { forgetDraft, KeepDraft, readDraft } from "korvessa-ui/composers/with-redux-form/keep-draft";
import { withReduxForm } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import labelsForProfile from "korvessa-ui/containers/helpers/labels/for-profile-data";
import { attributesByCollectionName } from "korvessa-ui/containers/helpers/profiles/attributes/by-collection-name";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { useRef, useState } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";

/**
 * Reading, keeping and forgetting the draft must all use this same name.
 */
const DRAFT = "registration";

type Values = Readonly<{ profile?: Readonly<Record<string, unknown> & { _labels?: LabelFormValues }> }>;

type Needed = Readonly<{
  profile?: CurrentProfile;
  attributes?: readonly RecordIn<"profiles-attributes">[];
  labels: readonly RecordIn<"labels">[];
}>;

/** What is known of the member already, and what they had typed before the page was loaded again. */
const withFirstValues = adds("withFirstValues", ({ profile, attributes = [], labels }: Needed) => {
  // Read once on mounting, so that what KeepDraft does later does not change the first values.
  const [draft] = useState(() => readDraft(DRAFT));
  // Also fixed on mounting: a name that reaches the profile later does not switch it. One of the
  // two names is enough to make it false.
  const [isNameless] = useState(() => !textOf(profile, "firstName") && !textOf(profile, "lastName"));
  // Only the profile members that have an attribute are taken over, as pairs of name and value.
  const known = attributes.map(({ name }) => [name, memberOf(profile, name ?? "")]);
  // Later entries win: a stored firstName of Ann with a drafted Anna starts as Anna. Labels in the
  // draft replace the stored ones as a whole. Object turns a missing draft profile into an empty
  // object.
  const initialValues: Values = {
    profile: { ...Object.fromEntries(known), _labels: toFormValues(labels), ...Object(draft.profile) },
  };
  return { initialValues, isNameless };
});

type Sending = Readonly<{ personId: string | null | undefined; onReturnTo: () => void }> &
  Pick<FormProps<Values>, "handleSubmit">;

const withSubmit = adds("withSubmit", ({ personId, handleSubmit, onReturnTo }: Sending) => {
  // Keeps the first way back across renders, since onReturnTo may be another function by the time
  // of a second press.
  const goOn = useRef<() => void>(undefined);
  // The defaults let a form without a profile or labels go through as empty values instead of
  // failing while being taken apart.
  const submit = handleSubmit(async ({ profile: { _labels = {}, ...fields } = {} }, dispatch) => {
    // Without a person there is no record to update, so nothing is sent and the draft stays.
    if (!personId) return;
    // The labels leave the form's shape here: existing ones go as ids, and the updates to them go
    // separately. The raw _labels value is not sent.
    const profile = {
      ...fields,
      labelsIds: existingLabelIds(_labels),
      _updatedLabels: updatedLabels(_labels),
    };
    // The profile is saved before the member is registered. If either action rejects, the lines
    // after it do not run, so the draft is kept and the member stays on the page.
    await dispatch(appActions.getAction("people", "update")({ _id: personId, profile }, {}));
    await dispatch(appActions.getAction("people", "register")({}, {}));
    forgetDraft(DRAFT);
    // Whoever presses again before the next page has come wants to go to the same one.
    goOn.current ??= onReturnTo;
    goOn.current();
  });
  return { submit };
});

/**
 * withSubmit comes after withReduxForm because it takes handleSubmit from it. KeepDraft is drawn
 * inside the form for the same reason: it belongs to what withReduxForm wraps.
 */
const Form = compose(
  currentPersonAware(),
  attributesByCollectionName({
    collectionName: COLLECTIONS_NAMES.PEOPLE_PROFILES,
    isEditable: true,
    shouldBlock: true,
  }),
  returnToAware({ rootPath: "/" }),
  labelsForProfile()(),
  withFirstValues,
  withReduxForm<Values>({ form: "registrationForm", disableWarnUnsavedForm: true }),
  withSubmit,
)((props: ComponentProps<typeof RegistrationWidget>) => (
  <>
    <KeepDraft name={DRAFT} />
    <RegistrationWidget {...props} />
  </>
));

export default widget("Registration")(Form);
