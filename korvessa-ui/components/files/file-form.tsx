/*
 * Lets somebody add or change a file in a redux form. The file is either uploaded or linked, and
 * three things have to agree on which: the isUpload flag, the type field, and the fields that
 * describe the upload. After a pick, take moves them all to uploaded; link moves them back when
 * the upload is taken away. The stored file flows in through initialize, at first and whenever it
 * changes, and saving goes through handleSubmit to the caller's saveFile.
 */
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import type { UploadOptions } from "korvessa-ui/components/forms/fields/single-file-picker/file-upload-api";
import { SingleFilePickerField } from "korvessa-ui/components/forms/fields/single-file-picker/single-file-picker";
import { Field } from "korvessa-ui/components/forms/field";
import { Cancel } from "korvessa-ui/components/forms/formatted/labeled/cancel";
import { LabeledCheckbox } from "korvessa-ui/components/forms/formatted/labeled/checkbox";
import { LabeledText } from "korvessa-ui/components/forms/formatted/labeled/text";
import FormAlert from "korvessa-ui/components/shared/form-alert";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useFocusInPlace } from "korvessa-ui/hooks/use-focus-return";
import { getFileSizeLimit } from "korvessa-ui/containers/helpers/files/helpers";
import type { Community } from "korvessa-ui/contexts/community";
import type { AppDispatch } from "korvessa-ui/store-state";
import { fileSchema } from "korvessa-schema/types/file";
import { FILE_ENTITY_TYPES, FILE_TYPES } from "korvessa-utilities/constants/files";
import type { FileEntityType } from "korvessa-utilities/constants/files";
import type { PickedFile } from "korvessa-vendor/filestack";
import { useEffect, useEffectEvent, useState } from "korvessa-vendor/react";

const { FILE, VIDEO } = FILE_ENTITY_TYPES;

/** The type of a file by where it lies. */
const TYPES = {
  [FILE]: { uploaded: FILE_TYPES.FILE_UPLOADED, linked: FILE_TYPES.FILE_EXTERNAL },
  [VIDEO]: { uploaded: FILE_TYPES.VIDEO_UPLOADED, linked: FILE_TYPES.VIDEO_EXTERNAL },
} as const;

/**
 * What the picker accepts for each kind of file. The sizes are read once, when the module loads.
 */
const OPTIONS: Readonly<Record<FileEntityType, UploadOptions>> = {
  [FILE]: { accept: false, maxSize: getFileSizeLimit(false) },
  [VIDEO]: { accept: "video/*", maxSize: getFileSizeLimit(true) },
};

type Values = Record<string, unknown>;

/**
 * The form cannot work without change, handleSubmit and initialize, so these are required. The
 * state of the submission is optional.
 */
export type FileFormProps = Partial<Pick<FormProps, "error" | "submitFailed" | "submitting">> &
  Pick<FormProps, "change" | "handleSubmit" | "initialize"> &
  Readonly<{
    community?: Community | undefined;
    /** The file that is being changed. */
    file?: RecordIn<"files"> | undefined;
    /**
     * Gets the form's values and dispatch from handleSubmit. It has to return its promise, because
     * redux-form keeps submitting true until that settles, and the Save button is disabled
     * meanwhile.
     */
    saveFile: (values: Values, dispatch: AppDispatch) => Promise<unknown>;
    styleName?: StyleName | undefined;
    fileEntityType?: FileEntityType | undefined;
    /** The form asks whether members may save the file. */
    canToggleDownload?: boolean | undefined;
    onCancel: () => void;
  }>;

/**
 * The schema's rule for the filename alone, to test a picked name before it enters the form.
 */
const fileNameSchema = fileSchema.pick("filename");

/**
 * The fields that are copied from the stored file, and by which a change of it is noticed. A new
 * field of the form has to be added here, or its stored value is not loaded.
 */
const FIELDS = ["name", "url", "filename", "mimetype", "size", "type", "isDownloadEnabled"] as const;

/** Takes a file: an upload, or the address of one that lies elsewhere. */
export function FileForm({
  file,
  change,
  initialize,
  handleSubmit,
  saveFile,
  error,
  submitFailed,
  submitting = false,
  styleName = styleNameDefault,
  fileEntityType = FILE,
  canToggleDownload = false,
  onCancel,
}: FileFormProps) {
  // A filename or a mimetype marks an upload, since link clears both. The file counts here for the
  // first render; afterwards take and link set the flag.
  const [isUpload, setIsUpload] = useState(Boolean(file?.filename ?? file?.mimetype));
  // A form element can take the focus only if it has a tabIndex, hence the -1 below.
  const formRef = useFocusInPlace<HTMLFormElement>(true);
  const types = TYPES[fileEntityType];
  // What a colleague changes meanwhile comes in, and does not take away what somebody has typed here.
  const follow = useEffectEvent(() =>
    initialize(
      file
        ? Object.fromEntries(FIELDS.flatMap((name) => (file[name] === undefined ? [] : [[name, file[name]]])))
        : { type: types.linked, isDownloadEnabled: true },
      true,
    ),
  );
  // The stored values as text, because the record may be a new object with the same content. A
  // name that changes from "Plan" to "Map" alters the text and fills the form again; an equal copy
  // of the record does not.
  const stored = JSON.stringify(FIELDS.map((name) => file?.[name]));
  // As an effect event, follow reads the latest file and types without being a dependency. The
  // true that it passes is redux-form's keepDirty, which spares the fields that somebody has
  // edited.
  useEffect(() => follow(), [stored]);

  // Runs when the picker has succeeded. Setting the flag also hides the address field, which edits
  // the same url that the upload now fills.
  const take = (picked: PickedFile): void => {
    setIsUpload(true);
    change("type", types.uploaded);
    for (const name of ["url", "mimetype", "size"] as const) change(name, picked[name]);
    // Of a file that is called "cv" only the name is kept that it has here.
    change("filename", fileNameSchema.accepts({ filename: picked.filename }) ? picked.filename : undefined);
    // A new file gets a suggested name, the filename without its last extension: "plan.v2.pdf"
    // becomes "plan.v2", and "cv" stays as it is. A stored file keeps the name it has.
    if (!file) change("name", picked.filename.replace(/\.\w+$/, ""));
  };
  // Undoes take when the upload is removed. The url goes too, since it led to the upload, but the
  // name stays, as somebody may have typed it.
  const link = (): void => {
    setIsUpload(false);
    change("type", types.linked);
    for (const name of ["url", "filename", "mimetype", "size"]) change(name, undefined);
  };
  const noun = fileEntityType === VIDEO ? "video" : "file";
  // The picker also reports through changeReduxFormValue. A call with an address is ignored there,
  // because take sets the fields; one without an address means that the upload is gone and leads
  // to link. With noValidate the browser's own checks stay out of the way, so that messages come
  // from the form.
  return (
    <form
      ref={formRef}
      tabIndex={-1}
      {...styleName(null, "file-form")}
      noValidate
      onSubmit={handleSubmit(saveFile)}
    >
      <FormAlert error={error} submitFailed={submitFailed} />
      <div className="field">
        <SingleFilePickerField
          buttonLabel={`Upload a ${noun}`}
          fileObject={isUpload ? file : undefined}
          options={OPTIONS[fileEntityType]}
          onSuccess={take}
          changeReduxFormValue={(_, url) => (url ? undefined : link())}
          fileIdFieldName="url"
        />
      </div>
      {!isUpload && (
        <Field
          name="url"
          component={LabeledText}
          label={`Or the address of a ${noun} on the web`}
          field={{ type: "url", className: "input block", placeholder: "https://" }}
        />
      )}
      <Field name="name" component={LabeledText} label="Name" field={{ className: "input block" }} />
      {canToggleDownload && (
        <Field name="isDownloadEnabled" component={LabeledCheckbox} label="Can be downloaded" />
      )}
      <div className="btn-controls">
        <Button
          type="submit"
          buttonStyles={["small"]}
          label="Save"
          loading={submitting}
          disabled={submitting}
        />
        <Cancel buttonStyle="small" onClick={onCancel} />
      </div>
    </form>
  );
}
