import appActions from "korvessa-ui/actions/app-actions";
import {
  FileEditor,
  reasonOfDuplicate,
  tellFailure,
  withFileForm,
  withOwner,
} from "korvessa-ui/components/widgets/files-list/file-form-state";
import type { FileEditorProps } from "korvessa-ui/components/widgets/files-list/file-form-state";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import { showDone } from "korvessa-ui/notifications/notices";
import type { AppDispatch } from "korvessa-ui/store-state";
import { buildSubmit } from "korvessa-utilities/ui/forms/form";

/** The form has its answer by then: whoever closes it at once is not told that something was lost. */
const SOON = 10;

/** Adds a file to a meeting or an organisation. */
function NewFile(props: FormProps & FileEditorProps) {
  const { reset, cancelCallback, onSuccess } = props;
  const saveFile = async (values: Record<string, unknown>, dispatch: AppDispatch): Promise<void> => {
    const create = buildSubmit(appActions.getAction("files", "create"), { onSuccess });
    try {
      await create({ file: { ...withOwner(values, props), url: String(values["url"]) } }, dispatch);
    } catch (error) {
      const reason = reasonOfDuplicate(error);
      if (reason) throw { name: reason };
      return tellFailure(dispatch);
    }
    setTimeout(() => {
      showDone("File saved");
      reset();
      cancelCallback?.();
    }, SOON);
  };
  return <FileEditor {...props} saveFile={saveFile} />;
}

export default withFileForm(NewFile);
