import { _console } from "korvessa-utilities/common/console";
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

/** Asks the same, and answers whether it was a yes. */
export const isConfirmed = (question: Omit<Question, "onOk" | "onCancel">): Promise<boolean> =>
  new Promise((resolve) => {
    confirm({ ...question, onOk: () => resolve(true), onCancel: () => resolve(false) });
  });
