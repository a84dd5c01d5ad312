/*
 * Draws the form for a member's photo, name and attributes and saves it as one. On submit the
 * stored photo and the newly picked address go to saveForm together with the saveValues prop, and
 * the message of success follows once that has resolved. ProfilePhoto and AttributeFields share
 * the form's change function, by which they can write into its values directly.
 */
import { showSaved } from "korvessa-ui/actions/flashes";
import { SaveButton } from "korvessa-ui/components/forms/save-button";
import { answerChecks } from "korvessa-ui/components/shared/attributes/answer-checks";
import { NameFields } from "korvessa-ui/components/people/edit/name-fields";
import { saveForm } from "korvessa-ui/components/people/edit/helpers";
import type { PersonFormValues } from "korvessa-ui/components/people/edit/helpers";
import { AttributeFields } from "korvessa-ui/components/shared/attributes/attribute-fields";
import FormAlert from "korvessa-ui/components/shared/form-alert";
import { ProfilePhoto } from "korvessa-ui/components/widgets/person-edit/profile-photo";
import type { PartProps } from "korvessa-ui/components/widgets/person-edit/part-props";
import { withReduxForm } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";

type Props = PartProps & FormProps<PersonFormValues>;

/** What a member tells the others of themselves. */
export const ProfileForm = withReduxForm<PersonFormValues>({ form: "personEditForm" })(({
  attributes,
  attributeWidgetConfigs,
  profile,
  saveValues,
  styleName,
  ...form
}: Props) => {
  const { change, handleSubmit, submitting, submitFailed, error, pristine } = form;
  // The photo of the stored record, not of the form's values: it is both what the picker starts
  // with and the old side of what saveForm is given.
  const photo = profile.photo();
  const save = handleSubmit(async (values, dispatch) => {
    // Read from the path that ProfilePhoto writes. A missing picture becomes null, so saveForm
    // gets null and not undefined.
    const profilePhoto = values.profile?.picture?.url ?? null;
    await saveForm(values, dispatch, { photo, profilePhoto, saveValues });
    dispatch(showSaved("Your profile is saved."));
  });
  // The photo part is keyed by the stored address: when that changes, React mounts it anew and
  // drops whatever state the picker held for the old picture.
  return (
    <form {...styleName("form")} noValidate onSubmit={save} aria-busy={submitting}>
      <FormAlert submitFailed={submitFailed} error={error} />
      <div {...styleName("group")}>
        <h2 {...styleName("groupTitle")}>About you</h2>
        <ProfilePhoto key={photo?.url} photo={photo} change={change} />
        <NameFields />
        <AttributeFields
          attributes={attributes}
          widgetConfigs={attributeWidgetConfigs}
          fieldClassName=""
          className="form-group"
          validations={answerChecks(attributes)}
          change={change}
        />
        <SaveButton
          submitting={submitting}
          pristine={pristine}
          styleName={styleName}
          data-cy="save-profile"
        />
      </div>
    </form>
  );
});
