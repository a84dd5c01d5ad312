/** What a form says is wrong with a field: a text, or several in a list or object. */
export function errorText(error: unknown): string {
  if (typeof error === "string") return error;
  return typeof error === "object" && error !== null
    ? Object.values(error).map(errorText).filter(Boolean).join(", ")
    : "";
}
