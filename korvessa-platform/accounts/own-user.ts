import { USERS } from "korvessa-platform/accounts/users";
import type { FieldChoice } from "korvessa-platform/documents/types";
import { findCollection } from "korvessa-platform/collection/registry";
import { publish } from "korvessa-platform/publications/publish";

const fields = new Set(["username", "emails", "profile"]);

/** Lets each signed-in user see further fields of the own user document, such as those of an outside provider. */
export function publishToOwnUser(names: readonly string[]): void {
  for (const name of names) fields.add(name);
}

const choice = (): FieldChoice => Object.fromEntries([...fields].map((name) => [name, 1]));

/** Whoever is signed in gets the own user document unasked. */
publish(null, function () {
  if (this.userId === null) return null;
  return findCollection(USERS)?.find(this.userId, { fields: choice() }) ?? null;
});
