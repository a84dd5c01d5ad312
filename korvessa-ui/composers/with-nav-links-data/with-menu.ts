import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { withNavLinksData } from "korvessa-ui/composers/with-nav-links-data/with-nav-links-data";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { StoreState } from "korvessa-ui/store-state";
import { compose } from "korvessa-ui/util/compose/composer";

/** Adds who reads, and the links of the menu that they may see. */
export const withMenu = () =>
  compose(
    withReduxConnect(({ auth }: StoreState) => ({ siteId: auth.get("siteId") })),
    currentPersonAware(),
    withNavLinksData(),
  );
