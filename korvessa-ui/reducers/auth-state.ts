import type { MapOf } from "korvessa-vendor/immutable";

/** Who is signed in, and where. */
export type AuthFields = {
  loggedIn: boolean | undefined;
  /** An administrator of the current community. */
  isAdmin?: boolean | undefined;
  /** An administrator of the platform. */
  isKorvessaAdmin?: boolean | undefined;
  personId?: string | null | undefined;
  userId?: string | null | undefined;
  accountId?: string | null | undefined;
  communityId?: string | null | undefined;
  siteId?: string | null | undefined;
};

export type AuthState = MapOf<AuthFields>;
