const DATE_AND_TIME =
  /^\d{4}-[01]\d-[0-3]\dT[0-2]\d:[0-5]\d(?::[0-5]\d(?:\.\d+)?)?(?:Z|[+-][01]\d:?[0-5]\d)?$/;

/** Makes dates of the texts that are one, when it is handed to `JSON.parse`. A sentence that names a time stays a text. */
export function reviver(_key: string, value: unknown): unknown {
  if (typeof value !== "string" || !DATE_AND_TIME.test(value)) return value;
  const date = new Date(value);
  return Number.isNaN(date.getTime()) ? value : date;
}
