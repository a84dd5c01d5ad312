/*
 * Renders the admin page with the shared store into the page's element "app". The loader of
 * collections is registered first, so that it is in place when the page renders.
 */
import "korvessa-collections/collections/first";
import "korvessa-styles/base/index.css";
import { AdminPage } from "imports/startup/client/admin-page";
import store from "imports/ui/store";
import { bringCollection } from "korvessa-collections/collections/on-demand";
import { loadCollectionsBy } from "korvessa-platform/collection/registry";
import { createRoot } from "korvessa-vendor/react-dom/client";
import { Provider } from "korvessa-vendor/react-redux";

/** Shows the admin site. */
export function startAdmin(): void {
  const place = document.getElementById("app");
  // The caller runs this in a promise chain, whose catch logs the error.
  if (!place) throw new Error('The page has no element "app"');
  loadCollectionsBy(bringCollection);
  createRoot(place).render(
    <Provider store={store}>
      <AdminPage />
    </Provider>,
  );
}
