/*
 * Draws the people of a meeting as one plain list when no roles are given, as one list of
 * participants for a private meeting, or as one list for each role. `getPeopleByRole` does the
 * grouping for the last case.
 */
import PeopleWidget from "korvessa-ui/components/widgets/people/people";
import type { MeetingPeople } from "korvessa-ui/containers/widgets/people/helpers";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { ComponentProps } from "korvessa-vendor/react";

type Membership = Readonly<{ personId?: string | undefined; rolesIds?: readonly string[] | undefined }>;
type Role = Readonly<{ _id: string; key: string; name: string }>;

type Props = Omit<ComponentProps<typeof PeopleWidget>, "memberships" | "showMembershipStatus"> &
  Partial<MeetingPeople> &
  Readonly<{ meeting?: Pick<RecordIn<"meetings">, "isPrivate"> | undefined }>;

/** By the key of each role, who has it. Somebody with two roles stands in both. */
export function getPeopleByRole<Profile extends Readonly<{ personId: string }>>({
  memberships,
  profiles,
  roles,
}: Readonly<{
  memberships: readonly Membership[];
  profiles: readonly Profile[];
  roles: readonly Role[];
}>): Record<string, Readonly<{ name: string; profiles: Profile[] }>> {
  // If two roles share a key, the later one replaces the earlier.
  return Object.fromEntries(
    roles.map(({ _id, key, name }) => {
      // Going through the profiles with a set of ids keeps their order and lists nobody twice
      // under a role, even with two memberships that hold it.
      const holders = new Set(
        memberships.filter(({ rolesIds }) => rolesIds?.includes(_id)).map(({ personId }) => personId),
      );
      return [key, { name, profiles: profiles.filter(({ personId }) => holders.has(personId)) }];
    }),
  );
}

/** The people of a meeting: all who take part in a private one, under their roles those of a public one. */
export function PeopleBaseData({ roles, meeting, memberships = [], profiles = [], title, ...rest }: Props) {
  // A missing `roles` is not the same as an empty one: with an empty list a public meeting draws
  // nothing.
  if (!roles) return <PeopleWidget {...rest} title={title} profiles={profiles} />;
  if (meeting?.isPrivate)
    return (
      <PeopleWidget
        {...rest}
        title="Participants"
        memberships={memberships}
        profiles={profiles}
        showMembershipStatus
      />
    );
  // A role that nobody holds gives false, which React does not draw. Whoever has none of the given
  // roles does not appear at all.
  return Object.entries(getPeopleByRole({ memberships, profiles, roles })).map(
    ([key, group]) =>
      group.profiles.length > 0 && (
        <PeopleWidget
          key={key}
          {...rest}
          title={group.name}
          profiles={group.profiles}
          showMembershipStatus={false}
        />
      ),
  );
}
