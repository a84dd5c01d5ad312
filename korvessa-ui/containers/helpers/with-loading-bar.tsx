/*
 * Wraps a view so that its `isLoading` property drives a loading bar through the store, while the
 * view's properties pass through unchanged.
 */
import { hideLoading, SEARCH_LOADING_SCOPE, showLoading } from "korvessa-ui/actions/loading-bar";
import type { Props } from "korvessa-ui/containers/helpers/container";
import { getDisplayName } from "korvessa-vendor/composers";
import { type ComponentType, useEffect } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

/** Shows the loading bar of searches while the view gets `isLoading`. */
export const withLoadingBar = (View: ComponentType<Props>): ComponentType<Props> => {
  const WithLoadingBar = (props: Props) => {
    const dispatch = useDispatch();
    const isLoading = props["isLoading"] === true;
    useEffect(() => {
      if (!isLoading) return undefined;
      dispatch(showLoading(SEARCH_LOADING_SCOPE));
      // Runs when loading ends and also when the view goes away during a search, so that each show
      // is matched by one hide and the bar does not stay behind.
      return () => void dispatch(hideLoading(SEARCH_LOADING_SCOPE));
    }, [dispatch, isLoading]);
    return <View {...props} />;
  };
  WithLoadingBar.displayName = `withLoadingBar(${getDisplayName(View)})`;
  return WithLoadingBar;
};
