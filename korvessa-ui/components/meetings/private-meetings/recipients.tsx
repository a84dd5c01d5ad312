/*
 * Lists the people of a private meeting as cards, some of which can be removed. `withProfiles`
 * turns the `recipientsIds` it is given into profiles and adds the current person, and
 * `Recipients` joins both into one list. It keeps no state: a removal is only reported through
 * `onRemoveRecipient`, and the list changes when new ids come in.
 */
import { Person } from "korvessa-ui/components/person/person";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { byPeopleIdsData } from "korvessa-ui/containers/helpers/people/profiles/by-people-ids-data";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { PEOPLE_GALLERY_ITEM_SIZES, PEOPLE_GALLERY_PHOTO_SIZES } from "korvessa-utilities/constants/widgets";
import { uniqBy } from "korvessa-vendor/lodash";

type Props = Readonly<{
  recipientsIds?: readonly string[] | undefined;
  onRemoveRecipient?: ((personId: string) => void) | undefined;
  onDeleteEnabled?: boolean | undefined;
  className?: string | undefined;
  styleName: StyleName;
  /** Who invites. */
  profile?: CurrentProfile | undefined;
  personId?: string | null | undefined;
  profiles?: readonly RecordIn<"people-profiles">[] | undefined;
}>;

/**
 * The ids are passed on under the name `peopleIds`, which `filterProps` refers to, so the two
 * names must agree. Missing ids become an empty list.
 */
const withProfiles = compose(
  communityAware(),
  currentPersonAware(),
  adds("withPeopleIds", ({ recipientsIds = [] }: Pick<Props, "recipientsIds">) => ({
    peopleIds: recipientsIds,
  })),
  byPeopleIdsData({ filterProps: ["peopleIds"], propsToWatch: ["recipientsIds"] }),
);

/** Who comes to a private meeting: the member first, then those who are invited. */
export const Recipients = withProfiles(function Recipients({
  profile,
  personId,
  profiles = [],
  onRemoveRecipient,
  onDeleteEnabled = true,
  className,
  styleName,
}: Props) {
  // A profile without an `_id` is left out. Since `uniqBy` keeps the first of equal entries, a
  // member who is also among the profiles appears once, at the front.
  const own = profile && "_id" in profile ? [profile] : [];
  return (
    <ul {...styleName("recipients", className)}>
      {uniqBy([...own, ...profiles], "_id").map((each) => {
        // Compared by person, not by profile `_id`: the member's own card never gets a way to
        // remove it, nor does any card when no handler is given.
        const isRemovable = onDeleteEnabled && onRemoveRecipient && each.personId !== personId;
        return (
          <li key={each._id}>
            <Person
              profile={each}
              photoUrl={each.photoUrl()}
              photoSize={PEOPLE_GALLERY_PHOTO_SIZES.XSMALL}
              itemSize={PEOPLE_GALLERY_ITEM_SIZES.SMALL}
              isCard
              styleName={styleName}
              enableLink={false}
              enableRibbons={false}
              onDelete={
                isRemovable
                  ? (event) => {
                      event.preventDefault();
                      // The handler expects a person's id, so a profile without one is not
                      // reported.
                      if (each.personId) onRemoveRecipient(each.personId);
                    }
                  : undefined
              }
            />
          </li>
        );
      })}
    </ul>
  );
});
