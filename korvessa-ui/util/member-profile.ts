import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";

/** The profile of a member. A visitor has none by which anything could be counted or allowed. */
export const memberProfile = (profile: CurrentProfile | undefined) =>
  profile && "membership" in profile ? profile : undefined;
