import { CentralizedLoading } from "korvessa-ui/components/shared/centralized-loading";
import { withLoading } from "korvessa-ui/composers/with-loading/with-loading";

type Props = Readonly<{
  message?: string;
  logMessage?: string;
  loadingState: Readonly<{ globalLoading: boolean }>;
}>;

/** Covers the page while something is loading without which it shows nothing. */
export const ConditionalGlobalLoading = withLoading()(({ message, logMessage, loadingState }: Props) =>
  loadingState.globalLoading ? <CentralizedLoading message={message} logMessage={logMessage} /> : null,
);
