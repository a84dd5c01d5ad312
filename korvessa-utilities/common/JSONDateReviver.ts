/** The time zone that may follow belongs to the time, wherever in the text it stands. */
const DATE_AND_TIME = /\d{4}-[01]\d-[0-3]\dT[0-2]\d:[0-5]\d(?::[0-5]\d(?:\.\d+)?)?(?:Z|[+-][01]\d:?[0-5]\d)?/;

/** Makes dates of the texts that hold one, when it is handed to `JSON.parse`. What is no date after all stays a text. */
export function reviver(_key: string, value: unknown): unknown {
  const [found] = (typeof value === "string" && DATE_AND_TIME.exec(value)) || [];
  if (!found) return value;
  const date = new Date(found);
  return Number.isNaN(date.getTime()) ? value : date;
}
