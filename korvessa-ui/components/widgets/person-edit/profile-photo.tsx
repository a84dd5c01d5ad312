/*
 * Pairs a visible file picker with a hidden text field for the member's picture. The picker is
 * handed the form's change function and the hidden field's name, and the picked address so becomes
 * an ordinary form value that is submitted with the rest.
 */
import { Field } from "korvessa-ui/components/forms/field";
import { LabeledSingleFilePicker } from "korvessa-ui/components/forms/formatted/labeled/single-file-picker";
import { LabeledText } from "korvessa-ui/components/forms/formatted/labeled/text";
import { FILE_PICKER_IMAGE_OPTIONS } from "korvessa-utilities/constants/file-picker-options";
import { useIntl } from "korvessa-vendor/react-intl";

type Props = Readonly<{
  /** The picture that the profile has. */
  photo?: Readonly<{ url?: string | undefined }> | undefined;
  /**
   * The form's own change function: the name of a field first, then its new value.
   */
  change: (field: string, value: unknown) => void;
}>;

/**
 * Names the hidden field and tells the picker where to write, so both must use it. The dots mean
 * nesting, and the profile form reads the same place as values.profile.picture.url when it saves.
 */
const PICTURE = "profile.picture.url";

/** The member's picture. The picker writes its address into a field that nobody sees. */
export function ProfilePhoto({ photo, change }: Props) {
  const { formatMessage } = useIntl();
  return (
    <>
      <Field name={PICTURE} component={LabeledText} hidden />
      <Field
        name="url"
        component={LabeledSingleFilePicker}
        label={formatMessage({ id: "profile.photo", defaultMessage: "Profile photo" })}
        className="field inline field-picker"
        helpText={formatMessage({
          id: "profile.photo.help",
          defaultMessage:
            "Please upload a JPG or PNG image file. We recommend a square image of minimum 300x300px size with the person's face in the center.",
        })}
        field={{
          buttonLabel: formatMessage({ id: "upload.photo", defaultMessage: "Upload photo" }),
          fileObject: photo,
          changeReduxFormValue: change,
          fileIdFieldName: PICTURE,
          options: { ...FILE_PICKER_IMAGE_OPTIONS.profile },
        }}
      />
    </>
  );
}
