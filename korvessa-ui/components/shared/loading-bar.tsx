import "korvessa-ui/components/shared/loading-bar.css";
import { DEFAULT_LOADING_SCOPE } from "korvessa-ui/actions/loading-bar";
import { NextPageContext } from "korvessa-ui/contexts/next-page";
import type { StoreState } from "korvessa-ui/store-state";
import { useContext } from "korvessa-vendor/react";
import { useSelector } from "korvessa-vendor/react-redux";

type Props = Readonly<{ scope?: string; className?: string | undefined }>;

/** Is at the top of the page while something of its scope is loading; the next page is of the default one. */
export function LoadingBar({ scope = DEFAULT_LOADING_SCOPE, className = "" }: Props) {
  const isPageLoading = useContext(NextPageContext) && scope === DEFAULT_LOADING_SCOPE;
  const isLoading = useSelector(({ loadingBar }: StoreState) => (loadingBar[scope] ?? 0) > 0);
  return isPageLoading || isLoading ? (
    <div className={`loading-bar ${className}`} role="progressbar" aria-label="Loading" />
  ) : null;
}
