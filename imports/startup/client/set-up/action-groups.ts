/*
 * Hands the shared action registry a name and a loader for each group. A loader is a function
 * around a dynamic import, so registering fetches nothing; a static import here would add the
 * group's code to what the page loads first.
 */
import appActions from "korvessa-ui/actions/app-actions";

/** Offers the application's actions to views. The code of a group comes when one of its actions is first wanted. */
export function registerActionGroups(): void {
  appActions.registerActions(
    "communication",
    async () => (await import("imports/ui/actions/communication")).communicationActions,
  );
  appActions.registerActions(
    "memberships",
    async () => (await import("imports/ui/actions/meetings/memberships")).membershipsActions,
  );
  appActions.registerActions(
    "messages-statuses",
    async () => (await import("imports/ui/actions/messages/statuses")).statusesActions,
  );
  appActions.registerActions(
    "messages",
    async () => (await import("imports/ui/actions/messages/messages")).messagesActions,
  );
  appActions.registerActions("people", async () => (await import("imports/ui/actions/people")).peopleActions);
  appActions.registerActions(
    "session",
    async () => (await import("imports/ui/actions/session")).sessionActions,
  );
  appActions.registerActions("user", async () => (await import("imports/ui/actions/user")).userActions);
  // This loader resolves to the module itself, not to one object exported from it as the others
  // do.
  appActions.registerActions("files", () => import("imports/ui/actions/files"));
}
