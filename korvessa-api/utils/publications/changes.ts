import { isFields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { Channel } from "korvessa-platform/publications/channel";
import { publish } from "korvessa-platform/publications/publish";
import { requireServed } from "korvessa-api/utils/access/callers";
import { requireAdministratorInAdminSite, Viewer } from "korvessa-api/utils/access/viewer";
import { SCOPE_NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import { CHANGES_METHOD_NAME, CHANGES_NAMESPACE } from "korvessa-utilities/lib/fast-methods/helpers";
import { enterScope } from "./scope/scope";

/**
 * The changes of one community, as any visitor may see them; in the admin site they are for its administrators.
 * The client names the community as its namespace, or leaves it to the host.
 */
publish(CHANGES_METHOD_NAME, function (terms) {
  requireServed(this);
  const communityId = isFields(terms) ? (terms["namespace"] ?? terms["communityId"]) : undefined;
  const scope = enterScope(this, { communityId });
  if (!scope.communityId) throw new MethodError(SCOPE_NOT_FOUND_ERROR, "There is no such community");
  requireAdministratorInAdminSite(new Viewer(scope, this.userId));
  return new Channel(CHANGES_NAMESPACE(scope.communityId));
});
