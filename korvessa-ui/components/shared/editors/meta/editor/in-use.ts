import { createContext, useContext } from "korvessa-vendor/react";
import { useReadOnly, useSelected } from "korvessa-vendor/slate-react";

/** Whether somebody is at work in an editor: in its text, its toolbar, or a panel of it. */
export const EditorInUse = createContext(false);

/** Whether the element around can be changed now: it is selected, and the writer has not turned to something else. */
export const useIsChangeable = (): boolean => {
  const isSelected = useSelected();
  const isReadOnly = useReadOnly();
  return useContext(EditorInUse) && isSelected && !isReadOnly;
};
