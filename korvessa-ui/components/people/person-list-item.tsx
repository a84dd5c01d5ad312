/*
 * Draws one person of a list as a card that links to their details. The list item carries the id
 * and the ref used for paging, while the community, the style names and other remaining props go
 * on to the card. The component is exported only in its wrapped form, so callers do not meet the
 * plain one.
 */
import { Card } from "korvessa-ui/components/shared/cards/card";
import { PersonCard } from "korvessa-ui/components/shared/cards/person-card";
import type { GroupItemProps } from "korvessa-ui/components/shared/tables/grouped/group";
import { communityAware } from "korvessa-ui/composers/community-aware";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { CARD_TYPES } from "korvessa-utilities/constants/card";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import type { Ref } from "korvessa-vendor/react";

type Props = Pick<GroupItemProps<RecordIn<"people-profiles">>, "item" | "id" | "paginableRef"> &
  Readonly<{ innerRef?: Ref<never> | undefined; community: Community; styleName?: StyleName | undefined }>;

/** Somebody in a list of people. */
function PersonItem({ id, innerRef, paginableRef, item, ...rest }: Props) {
  // A place in the list may come without its item. Nothing is drawn then, and paginableRef is not
  // called for it. With an item, an innerRef is first passed through paginableRef; without one,
  // paginableRef is itself the ref.
  if (!item) return null;
  return (
    <li
      id={id}
      className="flex-item"
      data-cy="flex-item"
      ref={innerRef && paginableRef ? paginableRef(innerRef) : paginableRef}
    >
      <Card
        {...rest}
        className="m-person"
        type={CARD_TYPES.PERSON}
        Component={PersonCard}
        item={item}
        linkTo={getUrl("ATTENDEE_DETAILS", { personId: item.personId })}
      />
    </li>
  );
}

export const PersonListItem = communityAware({ callerName: "PersonListItem" })(PersonItem);
