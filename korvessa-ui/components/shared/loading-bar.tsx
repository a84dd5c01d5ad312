import "korvessa-ui/components/shared/loading-bar.css";
import { DEFAULT_LOADING_SCOPE } from "korvessa-ui/actions/loading-bar";
import type { StoreState } from "korvessa-ui/store-state";
import { useSelector } from "korvessa-vendor/react-redux";

type Props = Readonly<{ scope?: string; className?: string | undefined }>;

/** Is at the top of the page while something of its scope is loading. */
export function LoadingBar({ scope = DEFAULT_LOADING_SCOPE, className = "" }: Props) {
  const isLoading = useSelector(({ loadingBar }: StoreState) => (loadingBar[scope] ?? 0) > 0);
  return isLoading ? (
    <div className={`loading-bar ${className}`} role="progressbar" aria-label="Loading" />
  ) : null;
}
