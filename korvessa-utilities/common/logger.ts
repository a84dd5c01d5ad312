import { Logger } from "korvessa-logs/index";
import { settings } from "korvessa-platform/settings";
import { _console } from "korvessa-utilities/common/console";
import { appVersion } from "korvessa-utilities/constants/version";

export type LoggerSetup = {
  communityId?: string | undefined;
  accountId?: string | undefined;
  siteId?: string | undefined;
  userId?: string | undefined;
  personId?: string | undefined;
  profileId?: string | undefined;
  isAdmin?: boolean | undefined;
  isKorvessaAdmin?: boolean | undefined;
  /** The person's profile in the current community. */
  profile?: { _id?: string; firstName?: string; lastName?: string } | null | undefined;
};

/** In the order in which the Logger gets them. */
export const SCOPE_FIELDS = [
  "communityId",
  "accountId",
  "siteId",
  "userId",
  "personId",
  "profileId",
  "isAdmin",
  "isKorvessaAdmin",
] as const;

/** Tells the Logger who the user is and where; what is not given, or false, stays as it was. */
export function loggerSetup(given: LoggerSetup): void {
  try {
    const { personId, profile } = given;
    if (personId) {
      Logger.setScope({
        id: personId,
        ...(profile && {
          username: [profile.firstName, profile.lastName].filter(Boolean).join(" "),
          firstName: profile.firstName,
          lastName: profile.lastName,
          profileId: profile._id,
        }),
      });
    }
    for (const field of SCOPE_FIELDS) if (given[field]) Logger.setOnScope(field, given[field]);
    if (appVersion && settings.public["isApp"] === true) Logger.setOnScope("appVersion", appVersion);
  } catch (error) {
    _console.error("Error configuring Logger scope", error);
  }
}
