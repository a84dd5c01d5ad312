import { randomId } from "korvessa-platform/random";
import { table } from "./table";

/** The kinds of flash: the short notices that the user interface shows. */
export const FLASH_SUCCESS = "FLASH_SUCCESS";
export const FLASH_WARNING = "FLASH_WARNING";
export const FLASH_ALERT = "FLASH_ALERT";
export const FLASH_INFO = "FLASH_INFO";

export const FLASH_STRINGS = table({
  [FLASH_SUCCESS]: "success",
  [FLASH_WARNING]: "warning",
  [FLASH_ALERT]: "alert",
  [FLASH_INFO]: "info",
});

export type FlashType = keyof typeof FLASH_STRINGS;

export const FLASH_ICONS = table({
  [FLASH_SUCCESS]: "far fa-check-circle",
  [FLASH_WARNING]: "far fa-exclamation-circle",
  [FLASH_ALERT]: "far fa-bell",
  [FLASH_INFO]: "far fa-info-circle",
});

/** Milliseconds until a flash closes by itself. */
export const FLASH_DELAY = 7500;

/** The id of the notice about the connection: whoever sees it return closes the flash by this id. */
export const FLASH_OFFLINE_ID = randomId();

export const UNEXPECTED_ERROR_MESSAGE = "Something wrong just happened";
