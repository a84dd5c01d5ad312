import { table } from "./table";

/** The codes that a method error carries in `error`. */
export const SCOPE_NOT_FOUND_ERROR = "scope-not-found";
export const PERMISSION_DENIED_ERROR = "permission-denied";
export const NOT_ALLOWED_ERROR = "not-allowed";
export const INVALID_ERROR = "invalid";
export const NOT_FOUND_ERROR = "not-found";
export const UNKNOWN_ERROR = "unknown";

/** The page editor refuses a widget, or warns of one. */
export const CANT_ADD_ENTITY_LIST_ERROR = "cant-add-entity-list";
export const ENTITY_LIST_WARNING = "entity-list";

/** The code for a failed web request. A status without an entry has none. */
export const HTTP_STATUS_CODES_TO_ERROR_MAP: Readonly<Record<number, string>> = table({
  404: NOT_FOUND_ERROR,
});

/** What the page editor says. */
export const MESSAGES = table({
  [CANT_ADD_ENTITY_LIST_ERROR]:
    "Sorry, this type of widget can not be used on the same page as other widgets. Try using a 'Gallery' widget, instead.",
  [ENTITY_LIST_WARNING]:
    "Note, you can not place other widgets on this page as there is a list of people, meetings or organizations.",
});
