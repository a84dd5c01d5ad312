import { loggerSetup } from "korvessa-utilities/common/logger";
import type { LoggerSetup } from "korvessa-utilities/common/logger";

/** The application shell's way to the logger: called when the user is known and whenever the scope is set. */
export const monitoringClientSetup = ({
  communityId,
  accountId,
  siteId,
  userId,
  personId,
  profileId,
  isAdmin,
  isKorvessaAdmin,
  profile,
}: LoggerSetup): void =>
  loggerSetup({
    communityId,
    accountId,
    siteId,
    userId,
    personId,
    profileId,
    isAdmin,
    isKorvessaAdmin,
    profile,
  });
