/** Names as a sentence lists them: "Ann, Bob and Eve". */
export function joinAndPluralize(names: readonly string[]): string {
  const [last = "", ...others] = names.toReversed();
  return others.length > 0 ? `${others.toReversed().join(", ")} and ${last}` : last;
}
