import appActions from "korvessa-ui/actions/app-actions";
import {
  FileEditor,
  tellFailure,
  withFileForm,
  withOwner,
} from "korvessa-ui/components/widgets/files-list/file-form-state";
import type { FileEditorProps } from "korvessa-ui/components/widgets/files-list/file-form-state";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import { showDone } from "korvessa-ui/notifications/notices";
import type { AppDispatch } from "korvessa-ui/store-state";
import { buildSubmit } from "korvessa-utilities/ui/forms/form";

/** Changes a file of a meeting or an organisation. */
function EditFile(props: FormProps & FileEditorProps) {
  const { file, reset, cancelCallback, onSuccess } = props;
  const saveFile = async (values: Record<string, unknown>, dispatch: AppDispatch): Promise<void> => {
    const update = buildSubmit(appActions.getAction("files", "update"), { onSuccess });
    try {
      await update({ id: file?._id ?? "", file: withOwner(values, props) }, dispatch);
    } catch {
      return tellFailure(dispatch);
    }
    showDone("File saved");
    reset();
    cancelCallback?.();
  };
  return <FileEditor {...props} saveFile={saveFile} />;
}

export default withFileForm(EditFile);
