/*
 * Wraps a view so that it gets isAllowed, the answer of the permissions collection to a fixed
 * question about the signed-in user. Target, actions and group are set when the container is made;
 * the community and the context come from the props of each run. It is composed with
 * communityAware, and the check itself subscribes to nothing.
 */
import { userId } from "korvessa-platform/accounts/current-user";
import { getCollection } from "korvessa-platform/collection/registry";
import { communityAware } from "korvessa-ui/composers/community-aware";
import type { CommunityProps } from "korvessa-ui/containers/helpers/container";
import { compose } from "korvessa-ui/util/compose/composer";
import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Action, PermissionGroup, TargetRole } from "korvessa-utilities/constants/permissions";

type Question = Readonly<{ target: TargetRole; can: readonly Action[]; group?: PermissionGroup }>;

/** Adds whether the community's rules let the reader do something. They see all properties of the view. */
export const withIsAllowed = ({ target, can, group }: Question) =>
  compose(
    communityAware({ callerName: "withIsAllowed" }),
    composeWhileDrawn((props: CommunityProps, onData: OnData<Readonly<{ isAllowed: boolean }>>) => {
      // A communityId of null is turned into undefined, and the whole props go along as context.
      const isAllowed = getCollection(COLLECTIONS_NAMES.PERMISSIONS).can({
        communityId: props.communityId ?? undefined,
        source: userId(),
        action: can,
        target,
        options: { group, context: props },
      });
      onData(null, { isAllowed });
    }),
  );
