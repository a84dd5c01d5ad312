/*
 * Draws an organisation as a list item around a card that links to its details page. The group
 * that lists the items supplies the record and optional callbacks, which decide on class names and
 * on the border and its colour. The wrappers at the end surround the memoised component, so the
 * properties they add are part of its comparison too.
 */
import { Card } from "korvessa-ui/components/shared/cards/card";
import { OrganizationCard } from "korvessa-ui/components/shared/cards/organization-card";
import type { GroupItemProps } from "korvessa-ui/components/shared/tables/grouped/group";
import { communityAware } from "korvessa-ui/composers/community-aware";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withAppContext } from "korvessa-ui/composers/with-app-context";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { compose } from "korvessa-ui/util/compose/composer";
import { CARD_TYPES } from "korvessa-utilities/constants/card";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { clsx } from "korvessa-vendor/clsx";
import { memo } from "korvessa-vendor/react";
import type { Ref } from "korvessa-vendor/react";

type Profile = RecordIn<"organizations-profiles">;

type Props = GroupItemProps<Profile> &
  Readonly<{
    innerRef?: Ref<never> | undefined;
    community: Community;
    styleName?: StyleName | undefined;
    isAppOrPreview: boolean;
    getCardClassName?: ((item: Profile) => string | undefined) | undefined;
  }>;

/** An organisation in a list of them. Its border has the colour of its track. */
const OrganizationItem = memo(
  ({ id, innerRef, paginableRef, item, community, styleName, ...rest }: Props) => {
    const { shouldUseColorBorders, getCardBorderColor, getItemClassName, getCardClassName } = rest;
    // Two choices are made here. `shouldUseColorBorders` decides whether there is a border, and
    // only without it does `isAppOrPreview` count. The colour comes from `getCardBorderColor` if
    // given, even when that returns nothing; otherwise from the first label of the track set. An
    // item without such labels gets undefined and no colour.
    const borderColor = useTracker(() => {
      const hasBorder = item && (shouldUseColorBorders ? shouldUseColorBorders(item) : rest.isAppOrPreview);
      if (!hasBorder) return undefined;
      return getCardBorderColor ? getCardBorderColor(item) : item.labelsInTrackLabelSet()[0]?.color;
    }, [item, shouldUseColorBorders, getCardBorderColor, rest.isAppOrPreview]);
    // Stands after the tracker because hooks may not be skipped; that is why the tracker checks
    // for a missing item itself.
    if (!item) return null;
    // When both references are given, `paginableRef` is called with `innerRef` and its result goes
    // on the element. Otherwise `paginableRef` is used as it is, so an `innerRef` alone is not
    // attached.
    return (
      <li
        id={id}
        className={clsx("flex-item", getItemClassName?.(item))}
        data-cy="flex-item"
        ref={innerRef && paginableRef ? paginableRef(innerRef) : paginableRef}
      >
        <Card
          {...{ item, community, styleName, borderColor }}
          className={clsx("m-organization", getCardClassName?.(item))}
          type={CARD_TYPES.ORGANIZATION}
          Component={OrganizationCard}
          shouldShowDescription={rest.shouldShowDescription}
          shouldShowTags={rest.shouldShowTags}
          linkTo={getUrl("ORGANIZATION_DETAILS", { organizationId: item.organizationId })}
        />
      </li>
    );
  },
);

/**
 * `callerName` repeats the exported name as a plain string, so renaming the export does not change
 * it.
 */
export const OrganizationListItem = compose(
  communityAware({ callerName: "OrganizationListItem" }),
  withAppContext,
)(OrganizationItem);
