import { isApp } from "korvessa-utilities/lib/app/is-app";
import { withoutCallbacks } from "korvessa-utilities/lib/ddp/subs-cache";
import subscriptionManager from "korvessa-utilities/lib/ddp/subscription-manager";

/** Publications that bring the same documents, with different fields or neighbours. */
const OVERLAPPING: readonly (readonly string[])[] = [
  ["meetings/meetings#appBySearch", "meetings/meetings#byId"],
];

/** Asks the server anew for what overlaps with a publication. */
export function renewOverlappingSubs(publicationName: string): void {
  if (!isApp) return;
  const others = OVERLAPPING.filter((group) => group.includes(publicationName))
    .flat()
    .filter((name) => name !== publicationName);
  for (const subscription of Object.values(subscriptionManager.cache))
    if (others.includes(subscription.publicationName))
      subscription.renew(withoutCallbacks(subscription).slice(1));
}
