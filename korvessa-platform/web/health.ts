const checks: (() => boolean)[] = [];

/** Has the health address ask this too: while one answer is no, the process counts as unable to serve. */
export const onHealthCheck = (check: () => boolean): void => void checks.push(check);

export const isHealthy = (): boolean => checks.every((check) => check());
