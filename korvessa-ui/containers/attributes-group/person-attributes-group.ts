/*
 * Feeds the attributes group with a person's profile, which has to be found first because the
 * attribute values are read from it. The group waits until its attributes have loaded, so it does
 * not appear in pieces.
 */
import { AttributesGroup } from "korvessa-ui/components/attributes-group/attributes-group";
import {
  attributesByContext,
  createAttributesComposer,
} from "korvessa-ui/containers/attributes-group/helpers";
import profileByPersonId from "korvessa-ui/containers/helpers/people/profiles/by-person-id";
import { compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings what the page's person holds in the fields that the community has added. */
export const personAttributesComposer = attributesByContext(
  compose(
    profileByPersonId(),
    createAttributesComposer({ collectionName: COLLECTIONS_NAMES.PEOPLE_PROFILES, shouldBlock: true }),
  ),
);

export const PersonAttributesGroupData = personAttributesComposer(AttributesGroup);
