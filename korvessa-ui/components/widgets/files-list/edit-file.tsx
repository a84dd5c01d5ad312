/*
 * Saves changes to an existing file through the shared file form. The form calls saveFile, which
 * adds the owner to the values, sends the update and then either reports the failure or confirms,
 * resets and calls cancelCallback.
 */
import appActions from "korvessa-ui/actions/app-actions";
import {
  FileEditor,
  tellFailure,
  withFileForm,
  withOwner,
} from "korvessa-ui/components/widgets/files-list/file-form-state";
import type { FileEditorProps } from "korvessa-ui/components/widgets/files-list/file-form-state";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import { useWhenDeleted } from "korvessa-ui/hooks/use-when-deleted";
import { showDone, showFailed } from "korvessa-ui/notifications/notices";
import type { AppDispatch } from "korvessa-ui/store-state";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { buildSubmit } from "korvessa-utilities/ui/forms/form";

/** Changes a file of a meeting or an organisation. */
function EditFile(props: FormProps & FileEditorProps) {
  const { file, reset, cancelCallback, onSuccess } = props;
  // Tells the member when the file disappears while the form is open.
  useWhenDeleted(COLLECTIONS_NAMES.FILES, file?._id, () =>
    showFailed("The file that you were editing has been deleted."),
  );
  const saveFile = async (values: Record<string, unknown>, dispatch: AppDispatch): Promise<void> => {
    const update = buildSubmit(appActions.getAction("files", "update"), { onSuccess });
    try {
      await update({ id: file?._id ?? "", file: withOwner(values, props) }, dispatch);
    } catch {
      // The return skips the reset and the callback, so after a failure the form is neither
      // cleared nor closed from here. The promise still resolves, as the error is caught.
      return tellFailure(dispatch);
    }
    showDone("File saved");
    // The reset comes before the callback, which may take the form away.
    reset();
    cancelCallback?.();
  };
  return <FileEditor {...props} saveFile={saveFile} />;
}

export default withFileForm(EditFile);
