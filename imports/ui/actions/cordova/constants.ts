/** The cookie with the name under which push notifications reach this phone. */
export const ONE_SIGNAL_CURRENT_PLAYER_ID = "ONE_SIGNAL_CURRENT_PLAYER_ID";
