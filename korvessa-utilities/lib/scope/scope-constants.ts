/** The community that a browser has opened last. */
export const SCOPE_COOKIE = "scope";

/** The community for which a phone app was built. */
export const NATIVE_STATIC_SCOPE_COOKIE = "nativeStaticScope";

export const SCOPE_COOKIE_DAYS = 14;
