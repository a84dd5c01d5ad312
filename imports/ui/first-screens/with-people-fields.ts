/*
 * Gives a wrapped component the editable string attributes of the people profiles in the current
 * community. The community's id comes from the store; the tracker then subscribes, waits, and
 * queries the local collection. Until there is an id and the subscription has loaded, onData is
 * not called.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { CommunityProps } from "korvessa-ui/containers/helpers/container";
import type { StoreState } from "korvessa-ui/store-state";
import { compose } from "korvessa-ui/util/compose/composer";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { ATTRIBUTE_TYPE_STRING } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

/** A line of text that the event asks of its people. */
export type PeopleField = Readonly<{ name: string; label: string; isRequired: boolean }>;

/** Brings the texts that people can say of themselves in this event, in their order. */
export const withPeopleFields = compose(
  withReduxConnect(({ auth }: StoreState) => ({ communityId: auth.get("communityId") })),
  composeWithTracker(
    ({ communityId }: CommunityProps, onData: OnData<Readonly<{ fields: readonly PeopleField[] }>>) => {
      const collectionName = COLLECTIONS_NAMES.PEOPLE_PROFILES;
      if (!communityId) return;
      const selector = { communityId, collectionName };
      // Asking this before the query keeps a half-filled collection from being passed on as the
      // full list.
      if (subscribe("profiles/attributes#byCollectionName", selector).isLoading()) return;
      const found = getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES).find(
        { ...selector, type: ATTRIBUTE_TYPE_STRING, isEditable: true },
        { sort: { position: 1 } },
      );
      // An attribute without a name is dropped. One named "city" with neither label nor optional
      // becomes { name: "city", label: "city", isRequired: true }; an empty label stays empty, as
      // ?? replaces only null and undefined.
      onData(null, {
        fields: found
          .fetch()
          .flatMap(({ name, label, optional }) =>
            name ? [{ name, label: label ?? name, isRequired: !optional }] : [],
          ),
      });
    },
    { propsToWatch: ["communityId"] },
  ),
);
