import "imports/startup/client/set-up/arrow-keys";
import { fetchOfflineResources } from "imports/startup/client/fetch-offline-resources";
import type { InitialData } from "imports/startup/client/initial-data/initial-data";
import { setup } from "imports/startup/client/setup";
import { initializeGoogleAnalytics } from "korvessa-ui/composers/initialize-google-analytics";
import { loadCustomFonts } from "korvessa-ui/composers/load-custom-fonts";
import { withLoading } from "korvessa-ui/composers/with-loading/with-loading";
import { compose } from "korvessa-ui/util/compose/composer";

/** What both shells do around their pages, the outermost first. Pages appear when the community is known. */
export const appCommon = (setInitialData: () => InitialData) =>
  compose(
    withLoading({ name: "appCommon", affectsGlobal: true }),
    setInitialData(),
    setup(),
    fetchOfflineResources(),
    loadCustomFonts(),
    initializeGoogleAnalytics(),
  );
