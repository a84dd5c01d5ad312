/*
 * Maps the type of a finished job to the flash that reports it. Each `consume` reads the job's
 * loosely typed data by key, settles on a message and passes it to `tell`, which dispatches the
 * flash under the id found in that same data. Failures are told as alerts, with the job's own
 * error text where the entry reads one.
 */
import { show } from "korvessa-ui/actions/flashes";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { openExternalLink } from "korvessa-ui/components/shared/app-link-helpers";
import type { AppDispatch } from "korvessa-ui/store-state";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { FLASH_ALERT, FLASH_SUCCESS } from "korvessa-utilities/constants/flashes";
import type { FlashType } from "korvessa-utilities/constants/flashes";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import type { ReactNode } from "korvessa-vendor/react";

type Result = Readonly<{
  dispatch: AppDispatch;
  /** What the job has left. */
  data: object;
}>;

/** Until somebody closes it. */
const STAYS = 0;
const LONG = 15_000;

type Told = Readonly<{
  message: string;
  type?: FlashType;
  delay?: number;
  description?: ReactNode;
  onClick?: () => void;
}>;

/** Takes the place of the flash that has waited for the job. */
function tell({ dispatch, data }: Result, told: Told): void {
  // Left to the defaults, a flash reports success and stays open, so a failure has to name
  // `FLASH_ALERT` itself.
  const { message, type = FLASH_SUCCESS, delay = STAYS, description, onClick } = told;
  // This id ties the new flash to the one that waits; it comes from the job's data, not from the
  // caller.
  const id = textOf(data, "notificationId");
  dispatch(show(message, type, id, false, delay, undefined, description, onClick));
}

const SCHEDULE = "/meetings/private/settings/auto-schedule";

/**
 * One element, made when the module loads and shared by the flashes that use it. The router is
 * looked up at the click, so it need not exist yet at load time.
 */
const scheduleLink = (
  <AppLink
    onClick={(event) => {
      // Keeps the browser from following the link itself, as the router does the moving.
      event.preventDefault();
      window.appRouter?.replace(SCHEDULE);
    }}
  >
    Click here to view it →
  </AppLink>
);

/** How the user learns what has become of a job. */
export const JOBS_RESULTS_TYPES: Readonly<
  Record<string, Readonly<{ value: string; consume: (result: Result) => void }>>
> = {
  [JOB_TYPES.EXPORT_DATA]: {
    value: JOB_TYPES.EXPORT_DATA,
    consume(result) {
      const { data } = result;
      const [error, name] = [textOf(data, "error"), textOf(data, "exportName")];
      const url = textOf(data, "url");
      // A failed export may still bring a `url`; then a click on the flash opens it. Without one
      // the flash gets no click handler.
      if (error)
        return tell(result, {
          message: "Error in export",
          type: FLASH_ALERT,
          description: `There was an error exporting ${name}: ${error}`,
          ...(url && { onClick: () => openExternalLink(url) }),
        });
      tell(result, {
        message: "Export ready",
        ...(url && { onClick: () => openExternalLink(url) }),
        description: (
          <AppLink
            onClick={(event) => {
              // It is a file of this server, and no page.
              event.preventDefault();
              if (url) openExternalLink(url);
            }}
          >
            Export has been created for {name}. Click here to download it.
          </AppLink>
        ),
      });
    },
  },
  [JOB_TYPES.SURVEYS_ASSIGN]: {
    value: JOB_TYPES.SURVEYS_ASSIGN,
    consume(result) {
      const error = textOf(result.data, "error");
      // A missing count becomes 0, and one that is no number becomes NaN. Neither is above 0, so
      // both end in "No changes were made.", while 3 or "3" gives "3 entities has been assigned
      // successfully."
      const quantity = Number(memberOf(result.data, "assignedQuantity") ?? 0);
      if (error)
        return tell(result, {
          message: `There was an error assigning entities: ${error}`,
          type: FLASH_ALERT,
          delay: LONG,
        });
      const message =
        quantity > 0 ? `${quantity} entities has been assigned successfully.` : "No changes were made.";
      tell(result, { message, delay: LONG });
    },
  },
  [JOB_TYPES.AUTO_SCHEDULE_PRIVATE_MEETINGS]: {
    value: JOB_TYPES.AUTO_SCHEDULE_PRIVATE_MEETINGS,
    consume(result) {
      // The job is still at work: nothing is told, and the waiting flash stays. The container
      // calls this again when its results change.
      if (memberOf(result.data, "loading")) return;
      // A result that is no longer loading and lacks a truthy `success` counts as failed. The link
      // to the schedule is shown in both cases.
      const isDone = Boolean(memberOf(result.data, "success"));
      tell(result, {
        message: isDone
          ? "The private meetings schedule has been generated"
          : "There was an error generating the automatic private meeting schedule",
        type: isDone ? FLASH_SUCCESS : FLASH_ALERT,
        description: scheduleLink,
      });
    },
  },
};
