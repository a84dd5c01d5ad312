import { resetLoading, showLoading } from "korvessa-ui/actions/loading-bar";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { AppDispatch } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { logAppInitialization } from "korvessa-utilities/common/logs/app-initialization";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { useMemo } from "korvessa-vendor/react";

/** The next page ends the loading bar; this is for links that lead to none. */
const LONGEST = 5000;

const showBar = (dispatch: AppDispatch): void => {
  logAppInitialization("LoadingBar:show");
  dispatch(showLoading());
  setTimeout(() => dispatch(resetLoading()), LONGEST);
};

/** Adds what is to be called when a link leads away from the page. */
export const withBeforeNavigate = compose(
  withReduxConnect(),
  adds("withBeforeNavigate", ({ dispatch }: Readonly<{ dispatch: AppDispatch }>) => ({
    beforeNavigate: useMemo(() => (isAdmin ? () => {} : () => showBar(dispatch)), [dispatch]),
  })),
);
