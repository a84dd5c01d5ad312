import { FileForm } from "korvessa-ui/components/files/file-form";
import type { FileFormProps } from "korvessa-ui/components/files/file-form";
import { show } from "korvessa-ui/actions/flashes";
import { withReduxForm } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { AppDispatch } from "korvessa-ui/store-state";
import { textOf } from "korvessa-utilities/common/operation";
import { FLASH_ALERT } from "korvessa-utilities/constants/flashes";
import { buildSchemaValidator } from "korvessa-utilities/ui/forms/form";
import { fileFormSchema } from "korvessa-schema/components/files/form";

type Values = Record<string, unknown>;

export type FileEditorProps = Pick<
  FileFormProps,
  "community" | "file" | "styleName" | "fileEntityType" | "canToggleDownload"
> &
  Readonly<{
    /** The kind of record to which the file belongs. */
    collectionName?: "meeting" | "organization" | undefined;
    meetingId?: string | undefined;
    organizationId?: string | undefined;
    /** Called when the file is saved, and when the member gives up. */
    cancelCallback?: (() => void) | undefined;
    onSuccess?: (() => void) | undefined;
  }>;

/** The values as they are stored: with the record to which the file belongs. One that is changed stays where it is. */
export function withOwner(values: Values, { collectionName = "meeting", ...ids }: FileEditorProps): Values {
  const key = `${collectionName}Id` as const;
  return ids[key] ? { ...values, [`_${key}`]: ids[key] } : values;
}

export function tellFailure(dispatch: AppDispatch): void {
  dispatch(show("File upload error, please try again.", FLASH_ALERT));
}

/** What the server says of a file that is there already; nothing for any other failure. */
export function reasonOfDuplicate(error: unknown): string | undefined {
  const text = typeof error === "string" ? error : textOf(error, "_error");
  return text?.includes("item already exists") ? text : undefined;
}

export const withFileForm = withReduxForm({
  form: "fileForm",
  validate: buildSchemaValidator(fileFormSchema),
  touchOnChange: false,
  disableWarnUnsavedForm: true,
});

type BodyProps = FormProps & FileEditorProps & Pick<FileFormProps, "saveFile">;

/** The form, which begins anew when the member gives up. */
export const FileEditor = ({ reset, cancelCallback, saveFile, ...props }: BodyProps) => (
  <FileForm
    {...props}
    saveFile={saveFile}
    onCancel={() => {
      reset();
      cancelCallback?.();
    }}
  />
);
