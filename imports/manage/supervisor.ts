/*
 * Makes a supervisor user, gives a known one a new password, or removes one. Name and password are
 * checked before the store is opened, and a member's user name is refused before anything is
 * written.
 */
import { readFileSync } from "node:fs";
import { openStoredData } from "imports/manage/data";
import { setPassword } from "korvessa-platform/accounts/users";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { CommandType } from "korvessa-vendor/commander";

export function supervisor(program: CommandType): void {
  program
    .command("supervisor")
    .description(
      "makes a user who may ask the supervisor, the server for those who look after the installation",
    )
    .argument("<name>", "by which the user signs in")
    .argument("[file]", "holds the password; without it the input does")
    .option("--remove", "removes the user instead")
    .action(
      async (username: string, file: string | undefined, { remove }: Readonly<{ remove?: boolean }>) => {
        if (!username.trim()) throw new Error("The supervisor needs a name");
        // Descriptor 0 is the standard input. Trimming drops the line end that an editor or echo
        // leaves, which would otherwise become part of the password. With --remove nothing is
        // read, so the command does not wait for input.
        const password = remove ? "" : readFileSync(file ?? 0, "utf8").trim();
        if (!remove && password.length < 12) throw new Error("The password needs 12 characters or more");
        await openStoredData({ mayBegin: !remove });
        const users = getCollection(COLLECTIONS_NAMES.USERS);
        const known = users.findOne({ username });
        // Guards both ways: a member's account can neither get a new password here nor be removed.
        if (known && !("isSupervisor" in known)) throw new Error(`${username} is a member's user name`);
        if (remove) {
          if (!known) throw new Error(`There is no supervisor named ${username}`);
          users.remove(known._id);
          console.log(`${username} is no supervisor any more`);
          return;
        }
        // A known supervisor keeps the same id. A new one is inserted first, since setPassword
        // needs the id that insert returns.
        await setPassword(known?._id ?? users.insert({ username, isSupervisor: true }), password);
        console.log(`${username} can sign in at the supervisor`);
      },
    );
}
