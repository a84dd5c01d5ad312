import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { openStore } from "korvessa-platform/store/store";
import "korvessa-collections/collections";
import { signUpMany } from "korvessa-collections/collections/users/testing";

/** A server that a test starts beside its own process: `second-process FOLDER ACCOUNT COMMUNITY`. */
const [folder = "", accountId = "", communityId = ""] = process.argv.slice(2);
keepDocumentsIn(openStore({ folder }));
process.stdin.once("data", (startsAt) => {
  process.stdout.write(`${signUpMany({ accountId, communityId }, Number(startsAt))} new\n`);
});
process.stdout.write("ready\n");
