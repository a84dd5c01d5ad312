/*
 * Asks a new member for the details that others will see, then marks him as registered. The
 * wrappers supply the current profile, the fields to ask for and the way back; RegistrationView
 * builds one input for each field, filled from the profile. On submit, the profile is saved, the
 * registration is sent, the drafts are dropped and the member goes on, in that order.
 */
import { Field } from "imports/ui/first-screens/field";
import { Form, type Values } from "imports/ui/first-screens/form";
import { forgetDrafts } from "imports/ui/first-screens/use-draft";
import { withPeopleFields } from "imports/ui/first-screens/with-people-fields";
import type { PeopleField } from "imports/ui/first-screens/with-people-fields";
import { reasonOf } from "imports/ui/actions/util/callbacks";
import { appActions } from "korvessa-ui/actions/app-actions";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import { returnToAware } from "korvessa-ui/composers/return-to-aware/return-to-aware";
import type { AppDispatch } from "korvessa-ui/store-state";
import { compose } from "korvessa-ui/util/compose/composer";
import { textOf } from "korvessa-utilities/common/operation";
import { useDispatch } from "korvessa-vendor/react-redux";

type Props = Readonly<{
  profile?: CurrentProfile;
  /**
   * May be missing; save then ends without sending anything and without leaving the page.
   */
  personId: string | null | undefined;
  fields: readonly PeopleField[];
  onReturnTo: () => void;
}>;

/**
 * Names the draft of a field, such as "profile title" for title. Inputs and save both use it, so
 * that the drafts forgotten are the ones that were kept.
 */
const draftOf = ({ name }: PeopleField): string => `profile ${name}`;

/**
 * Puts the reason from the error first, or a general sentence if there is none. The promise that
 * the text is still here holds because save drops the drafts only after success.
 */
const explain = (error: unknown) =>
  `${reasonOf(error) ?? "This could not be saved."} What you have typed is still here: try again.`;

/** A new member tells the others who he is, before he looks around. */
function RegistrationView({ profile, personId, fields, onReturnTo }: Props) {
  const dispatch: AppDispatch = useDispatch();
  const save = async (given: Values): Promise<void> => {
    if (!personId) return;
    // Each step waits for the one before, and a rejection leaves save at once for the form to
    // explain. The registration is therefore not sent when the details could not be saved; if only
    // the registration fails, trying again sends both.
    await dispatch(appActions.getAction("people", "update")({ _id: personId, profile: given }, {}));
    await dispatch(appActions.getAction("people", "register")({}, {}));
    // Must come after both requests: dropped earlier, the typed text would be lost with a failed
    // one.
    forgetDrafts(fields.map(draftOf));
    onReturnTo();
  };
  return (
    <section className="narrow">
      <h1>{["Welcome", textOf(profile, "firstName")].filter(Boolean).join(", ")}</h1>
      <p>Tell the others who you are. You can leave lines empty.</p>
      <Form submitText="Go on" onSubmit={save} explain={explain}>
        {fields.map((field) => (
          <Field
            key={field.name}
            label={field.label}
            name={field.name}
            draft={draftOf(field)}
            initial={textOf(profile, field.name)}
            required={field.isRequired}
          />
        ))}
      </Form>
    </section>
  );
}

const Registration = compose(
  currentPersonAware(),
  withPeopleFields,
  returnToAware({ rootPath: "/" }),
)(RegistrationView);

export default function RegistrationPage() {
  return <Registration />;
}
