import { AppLink } from "korvessa-ui/components/shared/app-link";
import { useCommunity } from "korvessa-ui/hooks/use-community";

/** Whose page this is, where no logo above it says so. */
export function EventName() {
  const community = useCommunity();
  return community && !community.logoImageId ? (
    <p className="event-name">
      <AppLink to="/">{community.name}</AppLink>
    </p>
  ) : null;
}
