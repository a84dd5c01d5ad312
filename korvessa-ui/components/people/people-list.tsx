/*
 * Draws a list of people from profiles that may contain gaps and repetitions. The profiles are
 * cleaned first, then each is matched with its membership by personId, and the status is read from
 * there if it is to be shown. Sizes follow from isMobile unless the caller gives them.
 */
import { Person } from "korvessa-ui/components/person/person";
import type { PersonProps } from "korvessa-ui/components/person/person";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { PEOPLE_GALLERY_ITEM_SIZES, PEOPLE_GALLERY_PHOTO_SIZES } from "korvessa-utilities/constants/widgets";
import { compact, uniqBy } from "korvessa-vendor/lodash";
import { useMemo } from "korvessa-vendor/react";

type Profile = RecordIn<"people-profiles">;
type Membership = Readonly<{
  personId?: string | undefined;
  getPrivateMeetingStatus: () => Readonly<{ value: string }>;
}>;

export type PeopleListProps = Pick<PersonProps, "photoSize" | "itemSize" | "titleAttribute"> &
  Readonly<{
    styleName: StyleName;
    /**
     * Gaps are allowed, so callers need not filter out profiles that they did not find.
     */
    profiles?: readonly (Profile | null | undefined)[] | undefined;
    /** With them each person shows how they have answered the invitation. */
    memberships?: readonly Membership[] | undefined;
    showMembershipStatus?: boolean | undefined;
    isMobile?: boolean | undefined;
    className?: string | undefined;
  }>;

/**
 * One array shared by all renders. A literal [] as the default would be a new array each time and
 * make the memo below compute again.
 */
const NOBODY: readonly never[] = [];

/** The people of a meeting, each of them once. */
export function PeopleList({
  styleName,
  profiles: given = NOBODY,
  memberships = NOBODY,
  showMembershipStatus = false,
  isMobile = false,
  className,
  photoSize = isMobile ? PEOPLE_GALLERY_PHOTO_SIZES.SMALL : PEOPLE_GALLERY_PHOTO_SIZES.MEDIUM,
  itemSize = isMobile ? PEOPLE_GALLERY_ITEM_SIZES.SMALL : PEOPLE_GALLERY_ITEM_SIZES.MEDIUM,
  titleAttribute,
}: PeopleListProps) {
  // Gaps go first, because reading _id of undefined would throw. Of equal ids the first stays,
  // which keeps the order: Ada, nothing, Grace, Ada, Linus becomes Ada, Grace, Linus. The ids also
  // serve as React keys and so must not repeat.
  const profiles = useMemo(() => uniqBy(compact(given), ({ _id }) => _id), [given]);
  // If a person has several memberships here, the last one counts. Someone without any gets an
  // undefined status rather than an error.
  const byPerson = new Map(memberships.map((membership) => [membership.personId, membership]));
  return (
    <ul {...styleName("list", className)}>
      {profiles.map((profile) => (
        <li key={profile._id} {...styleName("item")}>
          <Person
            {...{ styleName, profile, photoSize, itemSize, titleAttribute }}
            photoUrl={profile.photoUrl()}
            className={isMobile ? "m-small" : undefined}
            status={
              showMembershipStatus
                ? byPerson.get(profile.personId)?.getPrivateMeetingStatus().value
                : undefined
            }
          />
        </li>
      ))}
    </ul>
  );
}
