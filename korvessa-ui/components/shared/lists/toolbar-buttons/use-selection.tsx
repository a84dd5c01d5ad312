import { Icon } from "korvessa-ui/components/shared/icon";
import type { SelectionMeta } from "korvessa-ui/components/shared/search-filter-sort/search-filter-sort";
import { _console } from "korvessa-utilities/common/console";
import { useIntl } from "korvessa-vendor/react-intl";

/** By the action, what somebody reads who has chosen nothing. */
const MISSING = {
  delete: "Please select one or more rows to perform this action.",
  assign: "Please select one or more persons to assign the poll.",
  duplicate: "Please select one or more rows to duplicate.",
} as const;

/** Answers what an action begins with: it goes on with a selection, and asks for one where there is none. */
export function useSelection(
  action: keyof typeof MISSING,
  getSelectionMeta: (() => SelectionMeta) | undefined,
): (act: () => void) => () => void {
  const intl = useIntl();
  const warn = async (): Promise<void> => {
    const { Modal } = await import("korvessa-vendor/antd");
    Modal.warning({
      icon: <Icon name="far fa-exclamation-circle ant-modal-icon" />,
      title: intl.formatMessage({ id: `${action}.warning.title`, defaultMessage: "Selection required" }),
      content: intl.formatMessage({ id: `${action}.warning.content`, defaultMessage: MISSING[action] }),
      ...(action === "delete" && { autoFocusButton: null }),
    });
  };
  return (act) => () => {
    if (getSelectionMeta?.().count) return act();
    warn().catch((error: unknown) => _console.error("The dialog could not be loaded:", error));
  };
}
