import { isFields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { Channel } from "korvessa-platform/publications/channel";
import { publish } from "korvessa-platform/publications/publish";
import { findPersonId, isAdministrator } from "korvessa-api/utils/access/standing";
import { PERMISSION_DENIED_ERROR, SCOPE_NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { CHANGES_METHOD_NAME, CHANGES_NAMESPACE } from "korvessa-utilities/lib/fast-methods/helpers";
import { resolveScope } from "./scope/scope";

/**
 * The changes of one community, as any visitor may see them; in the admin site they are for its administrators.
 * The client names the community as its namespace, or leaves it to the host.
 */
publish(CHANGES_METHOD_NAME, function (terms) {
  const communityId = isFields(terms) ? (terms["namespace"] ?? terms["communityId"]) : undefined;
  const scope = resolveScope({ communityId }, this.connection);
  if (!scope.communityId) throw new MethodError(SCOPE_NOT_FOUND_ERROR, "There is no such community");
  if (isAdmin && !isAdministrator(findPersonId(this.userId), scope.communityId))
    throw new MethodError(PERMISSION_DENIED_ERROR, "Only administrators may see this.");
  return new Channel(CHANGES_NAMESPACE(scope.communityId));
});
