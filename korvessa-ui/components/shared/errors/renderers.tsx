import { ScopeNotFound } from "korvessa-ui/components/shared/errors/scope-not-found";
import { appReady } from "korvessa-utilities/common/app-ready";
import { memberOf } from "korvessa-utilities/common/operation";
import { SCOPE_NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import type { SubscriptionExtras } from "korvessa-utilities/lib/ddp/subscription-thrower";
import { createRoot } from "korvessa-vendor/react-dom/client";

/** The application goes on in an element that is no longer on the page; only loading the page again ends this. */
function replaceApplication(): void {
  const place = document.getElementById("app");
  if (!place) return;
  const fresh = document.createElement("div");
  fresh.id = place.id;
  // A place that has been shown stays so: until then the page keeps it hidden.
  fresh.style.display = place.style.display;
  place.replaceWith(fresh);
  createRoot(fresh).render(<ScopeNotFound />);
}

/** Options of a subscription without which there is no application: an unknown site is said in its place. */
export const onScopeNotFoundError = (
  options: Omit<SubscriptionExtras["options"], "onError"> = {},
): SubscriptionExtras => ({
  options: {
    ...options,
    onError: (_publicationName, error) => {
      const errors = Array.isArray(error) && error.length > 0 ? error : [error];
      if (!errors.some((one) => memberOf(one, "error") === SCOPE_NOT_FOUND_ERROR)) return;
      appReady({ callerName: "renderers", isError: true });
      replaceApplication();
    },
  },
});
