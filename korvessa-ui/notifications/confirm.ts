import { _console } from "korvessa-utilities/common/console";
import { kitLookKnown } from "korvessa-vendor/antd/theme";
import type { ReactNode } from "korvessa-vendor/react";

type Question = Readonly<{
  title: string;
  text: string;
  okText: string;
  /** Where nothing is said it is "Cancel". */
  cancelText?: string;
  icon?: ReactNode;
  /** Runs when the answer is yes. */
  onOk: () => void;
  onCancel?: () => void;
}>;

/** Asks before something that cannot be undone. No button has the focus, so that no key answers by chance. */
export function confirm({ text: content, ...question }: Question): void {
  import("korvessa-ui/components/shared/kit/modal").then(
    ({ ask }) => ask({ ...question, content, autoFocusButton: null }),
    (error: unknown) => {
      _console.error("A question could not be asked:", error);
      question.onCancel?.();
    },
  );
}

/** In milliseconds. Some pages have no look of their own. */
const LONGEST_WAIT = 2000;

/** Asks the same, also on a page that is only being opened, and answers whether it was a yes. */
export async function isConfirmed(question: Omit<Question, "onOk" | "onCancel">): Promise<boolean> {
  await Promise.race([kitLookKnown, new Promise((resolve) => setTimeout(resolve, LONGEST_WAIT))]);
  return new Promise((resolve) => {
    confirm({ ...question, onOk: () => resolve(true), onCancel: () => resolve(false) });
  });
}
