/*
 * Lets an organisation's staff edit its profile and sends the server just the differences.
 * EditProfile receives the profile, its attributes and its labels, turns them into initial form
 * values and hands these to ProfileForm together with a save function. On submit, save compares
 * the form's values with the initial ones, with pictures and labels each taking a path of their
 * own. The update method is then called, and a notice follows once it has answered.
 */
import { SaveButton } from "korvessa-ui/components/forms/save-button";
import { answerChecks } from "korvessa-ui/components/shared/attributes/answer-checks";
import { Field } from "korvessa-ui/components/forms/field";
import { LabeledSingleFilePicker } from "korvessa-ui/components/forms/formatted/labeled/single-file-picker";
import { LabeledText } from "korvessa-ui/components/forms/formatted/labeled/text";
import { toFormValues } from "korvessa-ui/components/forms/helpers/labels";
import {
  existingLabelIds,
  updatedLabels,
} from "korvessa-ui/components/forms/helpers/labels/from-form-values";
import type { LabelFormValues } from "korvessa-ui/components/forms/helpers/labels/from-form-values";
import { sayOvertaken } from "korvessa-ui/components/forms/overtaken";
import { changesSince } from "korvessa-ui/components/people/edit/helpers";
import { AttributeFields } from "korvessa-ui/components/shared/attributes/attribute-fields";
import FormAlert from "korvessa-ui/components/shared/form-alert";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withReduxForm } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import labelsForProfile from "korvessa-ui/containers/helpers/labels/for-profile-data";
import { attributesByCollectionName } from "korvessa-ui/containers/helpers/profiles/attributes/by-collection-name";
import RichTextWithGlobalStyles from "korvessa-ui/containers/shared/editors/rich-text-with-global-styles";
import { useMethodDirect } from "korvessa-ui/hooks/use-method-direct";
import { showDone } from "korvessa-ui/notifications/notices";
import { compose } from "korvessa-ui/util/compose/composer";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FILE_PICKER_IMAGE_OPTIONS } from "korvessa-utilities/constants/file-picker-options";
import { requiredFieldValidation } from "korvessa-utilities/ui/forms/form";
import { clsx } from "korvessa-vendor/clsx";
import { isEqual, omit } from "korvessa-vendor/lodash";

type Profile = RecordIn<"organizations-profiles">;
type Attributes = readonly RecordIn<"profiles-attributes">[];

type Picture = Readonly<{ url?: string | null | undefined }>;
type Fields = Readonly<Record<string, unknown>>;
/**
 * The shape of the form's values. What gets saved sits under profile; the pickers' own "-file"
 * fields lie outside it, so save never reads them.
 */
type Values = Readonly<{
  profile?: Fields & Readonly<{ picture?: Picture; headerBanner?: Picture; _labels?: LabelFormValues }>;
}>;

/** These have fields of their own. */
const OWN_FIELDS: readonly unknown[] = ["name", "description"];

/**
 * The field name serves three ends: it picks the stored file out of the profile, names the hidden
 * address field, and names the picker's own field. For "picture" these last two are
 * "profile.picture.url" and "picture-file".
 */
type PictureProps = Readonly<{
  field: "picture" | "headerBanner";
  label: string;
  helpText: string;
  options: object;
  profile: Profile;
  change: (field: string, value: unknown) => void;
}>;

/** The picker writes the address into a field that nobody sees. */
const PictureField = ({ field, label, helpText, options, profile, change }: PictureProps) => (
  <>
    <Field name={`profile.${field}.url`} component={LabeledText} hidden />
    <Field
      name={`${field}-file`}
      component={LabeledSingleFilePicker}
      label={label}
      className={clsx("field field-picker", field === "headerBanner" && "m-banner")}
      helpText={helpText}
      field={{
        buttonLabel: "Choose a picture",
        fileObject: profile[field],
        changeReduxFormValue: change,
        fileIdFieldName: `profile.${field}.url`,
        options,
      }}
    />
  </>
);

type FormOwn = Readonly<{
  profile: Profile;
  attributes: Attributes;
  /**
   * Given to handleSubmit, so its promise has to last as long as the call does.
   */
  save: (values: Values) => Promise<unknown>;
  styleName: StyleName;
}>;

/**
 * The form's own props are taken out first, and what remains in form comes from withReduxForm. The
 * initial values are not read here, though EditProfile passes them for the wrapper.
 */
const ProfileForm = withReduxForm<Values>({ form: "organizationEditForm", sayOvertaken })(({
  profile,
  attributes,
  save,
  styleName,
  ...form
}: FormOwn & FormProps<Values>) => {
  const { change, handleSubmit, submitting, submitFailed, error, pristine } = form;
  // What both picture fields have in common; change lets a picker write into the form's hidden
  // address field.
  const picture = { profile, change };
  return (
    <form noValidate onSubmit={handleSubmit(save)} aria-busy={submitting}>
      <FormAlert submitFailed={submitFailed} error={error} />
      <Field name="profile.name" component={LabeledText} label="Name" validate={requiredFieldValidation} />
      <Field name="profile.description" component={RichTextWithGlobalStyles} label="Description" />
      <PictureField
        {...picture}
        field="picture"
        label="Logo"
        helpText="A JPG or PNG image, at best 300 pixels wide or more."
        options={{ ...FILE_PICKER_IMAGE_OPTIONS.profile }}
      />
      <PictureField
        {...picture}
        field="headerBanner"
        label="Banner"
        helpText="Stands above your page: 1170 by 145 pixels or more."
        options={{ ...FILE_PICKER_IMAGE_OPTIONS.organizationHeaderBanner }}
      />
      <AttributeFields
        attributes={attributes}
        fieldClassName=""
        className="form-group"
        validations={answerChecks(attributes)}
        change={change}
      />
      <SaveButton
        submitting={submitting}
        pristine={pristine}
        styleName={styleName}
        data-cy="save-organization"
      />
    </form>
  );
});

/**
 * Makes the form's starting point, which save later compares against. Attribute values are spread
 * first, so the name, description, pictures and labels after them win if an attribute has the same
 * key. The pictures are cut down to their address, the one part the form edits.
 */
const valuesOf = (
  profile: Profile,
  attributes: Attributes,
  labels: readonly RecordIn<"labels">[],
): Values => ({
  profile: {
    ...Object.fromEntries(attributes.map(({ name = "" }) => [name, memberOf(profile, name)])),
    name: profile.name,
    description: profile.description,
    picture: { url: profile.picture?.url },
    headerBanner: { url: profile.headerBanner?.url },
    _labels: toFormValues(labels),
  },
});

/** A picture that was taken away leaves an empty one; the banner has none then. */
function pictures({ picture, headerBanner }: NonNullable<Values["profile"]>, profile: Profile): Fields {
  // An empty string, null and undefined all count as no picture. An emptied field on a profile
  // that never had a logo compares undefined with undefined and is thus no change.
  const isNew = (given: Picture | undefined, old: Picture | undefined) =>
    (given?.url || undefined) !== (old?.url || undefined);
  // Spreading false adds nothing, so an untouched picture has no key in the result at all. With a
  // logo going from "a.png" to "b.png" and the banner left alone, the result is { picture: { url:
  // "b.png" } }.
  return {
    ...(isNew(picture, profile.picture) && { picture: picture?.url ? { url: picture.url } : {} }),
    ...(isNew(headerBanner, profile.headerBanner) && {
      headerBanner: headerBanner?.url ? { url: headerBanner.url } : null,
    }),
  };
}

type Props = Readonly<{
  organizationProfile: Profile;
  attributes?: Attributes | undefined;
  labels: readonly RecordIn<"labels">[];
  styleName: StyleName;
}>;

/** How an organisation presents itself in the event. */
export const EditProfile = compose(
  attributesByCollectionName({ collectionName: COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES }),
  labelsForProfile({ profileField: "organizationProfile" })(),
)(function EditProfile({ organizationProfile: profile, attributes = [], labels, styleName }: Props) {
  const { call } = useMethodDirect("organizations/profile#update");
  // Name and description already have fixed fields in the form, so they must not appear a second
  // time among the attributes. Attributes that are not editable are neither shown nor given a
  // starting value.
  const own = attributes.filter(({ isEditable, name }) => isEditable && !OWN_FIELDS.includes(name));
  // Worked out on each render from the current profile, and used both to fill the form and to find
  // the changes in save.
  const initialValues = valuesOf(profile, own, labels);
  /** Only what differs is sent: a colleague may have changed the rest meanwhile. */
  const save = async ({ profile: given = {} }: Values): Promise<void> => {
    const { _labels } = given;
    // Pictures and labels are held back from the plain comparison because the server gets them in
    // another shape: pictures() builds the one, and labelsIds with _updatedLabels replace the
    // other.
    const fields = omit(given, ["picture", "headerBanner", "_labels"]);
    // Labels are sent when they differ in content from the initial ones; isEqual compares deeply,
    // so a new object with the same labels counts as unchanged.
    const changes = {
      ...changesSince(initialValues.profile, fields),
      ...pictures(given, profile),
      ...(_labels &&
        !isEqual(_labels, initialValues.profile?._labels) && {
          labelsIds: existingLabelIds(_labels),
          _updatedLabels: updatedLabels(_labels),
        }),
    };
    const { name, description } = profile;
    // The id goes along even if nothing else has changed. basedOn carries the name and description
    // as this page knows them, next to the new values. If the call is rejected, the notice below
    // is skipped and the error passes on to handleSubmit.
    await call({ profile: { _id: profile._id, ...changes }, basedOn: { name, description } });
    showDone("Your organization's page is saved.");
  };
  // The key makes React mount a fresh form when another profile is shown, rather than carry the
  // old one's component state over.
  return <ProfileForm key={profile._id} {...{ profile, save, styleName, initialValues }} attributes={own} />;
});
