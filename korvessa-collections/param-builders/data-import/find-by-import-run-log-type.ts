import { schema } from "korvessa-platform/schema/schema";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** What became of an imported row, and the flag that says so. */
const FLAGS = new Map([
  ["error", "errored"],
  ["updated", "updated"],
  ["ignored", "ignored"],
  ["added", "added"],
  ["removed", "removed"],
]);

export default paramBuilder(schema({ logType: String }), ({ logType }) => {
  const flag = FLAGS.get(logType);
  return flag !== undefined && { [flag]: true };
});
