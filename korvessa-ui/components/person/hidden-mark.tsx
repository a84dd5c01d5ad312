/*
 * Puts a note on people who are hidden from members, for administrators alone. The role comes from
 * the store, the visibility from the profile's membership.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { StoreState } from "korvessa-ui/store-state";
import { useSelector } from "korvessa-vendor/react-redux";

type Props = Readonly<{
  profile: Partial<Pick<RecordIn<"people-profiles">, "membership">>;
  className?: string | undefined;
}>;

/** Tells administrators, who see everybody, whom members do not find. */
export function HiddenMark({ profile, className }: Props) {
  const isAdmin = useSelector(({ auth }: StoreState) => Boolean(auth.get("isAdmin")));
  // Compared strictly with false: a missing membership or an unset isVisible does not count as
  // hidden.
  if (!isAdmin || profile.membership?.isVisible !== false) return null;
  return (
    <p className={className}>
      <Icon name="far fa-eye-slash" /> Hidden from members
    </p>
  );
}
