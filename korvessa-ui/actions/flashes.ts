import { randomId } from "korvessa-platform/random";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { showDone } from "korvessa-ui/notifications/notices";
import type { AppThunk } from "korvessa-ui/store-state";
import { isTestEnvironment } from "korvessa-utilities/common/ssr";
import { FLASH_DELAY, FLASH_INFO, FLASH_SUCCESS } from "korvessa-utilities/constants/flashes";
import type { FlashType } from "korvessa-utilities/constants/flashes";
import { isOnline } from "korvessa-utilities/lib/offline/offline";
import { getCookieScopeOrNull } from "korvessa-utilities/lib/scope/client-scope";
import type { ReactNode } from "korvessa-vendor/react";

export const FLASH_OPEN = "FLASH_OPEN";
export const FLASH_CLOSE = "FLASH_CLOSE";
export const FLASH_JOB = "FLASH_JOB";

/** What somebody without a connection hears of a change that waits for it. */
export const STASHED =
  "You are currently offline. Your changes have been stashed and will be saved when you re-connect.";

type FlashButton = Readonly<{
  text: string;
  onClick: (around: Readonly<{ appRouter: AppRouter | undefined }>) => void;
  type?: string;
}>;

/** A short message to the user. */
export type Flash = Readonly<{
  /** A flash that is raised again with the same id takes the place of the earlier one. */
  id: string;
  message?: ReactNode;
  type?: FlashType;
  title?: string;
  /** Text or content below the message. */
  description?: ReactNode;
  icon?: string | undefined;
  /** Seconds on the screen: some when nothing is given, and 0 until it is closed. */
  duration?: number | undefined;
  mobileOnly?: boolean;
  closeOnClick?: boolean;
  actions?: readonly FlashButton[] | undefined;
  onClick?: (() => void) | undefined;
  onClose?: (() => void) | undefined;
  /** The background job on which it reports. */
  jobId?: string;
  communityId?: string;
}>;

/** A stored notification may stand in a flash's place. */
type FlashedNotification = Readonly<{
  _id: string;
  communityId?: string | null;
  title?: string;
  type?: string;
}> &
  Partial<Omit<Flash, "id" | "type" | "communityId" | "title">>;

export type FlashPayload = Flash | FlashedNotification;

const open = (payload: FlashPayload) => ({ type: FLASH_OPEN, payload }) as const;

export const close = (id: string) => ({ type: FLASH_CLOSE, payload: { id } }) as const;

/** Ties a flash to a background job. */
export const job = (id: string, jobId: string) => ({ type: FLASH_JOB, payload: { id, jobId } }) as const;

export type FlashAction =
  | Readonly<{ type: typeof FLASH_OPEN; payload?: FlashPayload }>
  | ReturnType<typeof close | typeof job>;

/** A test needs the time to see it. */
const TEST_DELAY = 2 * FLASH_DELAY;
const TEST_DURATION = TEST_DELAY / 1000;

const NO_TEXT = "An error has occurred.";

/**
 * Opens a flash, and closes it after a delay in milliseconds; 0 leaves it open until something closes it. What is only for
 * information goes from the screen by itself.
 */
export const show =
  (
    message: ReactNode,
    type: FlashType = FLASH_SUCCESS,
    id?: string | null,
    mobileOnly = false,
    delay?: number | null,
    icon?: string,
    description?: ReactNode,
    onClick?: () => void,
    closeOnClick = false,
    onClose?: () => void,
  ): AppThunk<void> =>
  (dispatch) => {
    const flashId = id || randomId();
    const closeThis = (): void => void dispatch(close(flashId));
    const usual = type === FLASH_INFO ? undefined : FLASH_DELAY;
    const wait = isTestEnvironment() ? TEST_DELAY : (delay ?? usual);
    dispatch(
      open({
        message: message || type === FLASH_SUCCESS ? message : NO_TEXT,
        type,
        id: flashId,
        mobileOnly,
        icon,
        description,
        duration: wait === undefined ? undefined : wait / 1000,
        onClick: () => {
          onClick?.();
          if (closeOnClick) closeThis();
        },
        onClose: () => {
          onClose?.();
          closeThis();
        },
      }),
    );
    if (wait) setTimeout(closeThis, wait);
  };

/** Says that a change is saved, or that it waits for a connection. */
export const showSaved =
  (text: string): AppThunk<void> =>
  (dispatch) => {
    if (isOnline({ callerName: "showSaved" })) showDone(text);
    else dispatch(show(STASHED));
  };

type FlashNotification = Partial<Omit<Flash, "jobId" | "communityId" | "title">> &
  Readonly<{ notification?: FlashedNotification }>;

/** Opens a flash that belongs to the community; outside one nothing happens. */
export const showFlashNotification =
  ({ notification, type = FLASH_SUCCESS, id, duration, ...flash }: FlashNotification): AppThunk<void> =>
  (dispatch) => {
    const communityId = notification?.communityId || getCookieScopeOrNull()?.communityId;
    if (!communityId) return;
    const seconds = isTestEnvironment() ? (duration ? 2 * Number(duration) : TEST_DURATION) : duration;
    dispatch(open(notification ?? { ...flash, type, id: id || randomId(), duration: seconds, communityId }));
  };
