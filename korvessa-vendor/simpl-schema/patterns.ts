/**
 * The patterns that schemas share, apart from the library, so that a page can have them alone. Each answers
 * in linear time, also for texts made to slow it down.
 */
export const RegEx = {
  /** A document's id. */
  Id: /^[23456789ABCDEFGHJKLMNPQRSTWXYZabcdefghijkmnopqrstuvwxyz]{17}$/,
  Email:
    /^[\w.!#$%&'*+/=?^`{|}~-]+@[a-z0-9](?:[a-z0-9-]{0,61}[a-z0-9])?(?:\.[a-z0-9](?:[a-z0-9-]{0,61}[a-z0-9])?)+$/i,
  /** A web address with its scheme. */
  Url: /^(?:https?|ftp):\/\/(?:[^\s:@/]+(?::[^\s@/]*)?@)?(?:localhost|[\p{L}\p{N}_-]+(?:\.[\p{L}\p{N}_-]+)+)\.?(?::\d{2,5})?(?:[/?#]\S*)?$/iu,
} as const;
