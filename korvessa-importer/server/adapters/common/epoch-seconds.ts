/** Now, as outside systems count it. */
export const getEpochSeconds = (): number => Math.floor(Date.now() / 1000);
