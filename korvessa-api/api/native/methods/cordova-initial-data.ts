import { firstDocuments } from "korvessa-api/publications/first-documents";
import { Viewer } from "korvessa-api/utils/access/viewer";
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";

const argument = schema({
  accountId: { ...Id, optional: true },
  communityId: { ...Id, optional: true },
  siteId: { ...Id, optional: true },
});

/** The documents that a browser gets with its page. The phone app's page comes from the phone, and asks for them. */
export const cordovaInitialData = new ValidatedMethod<
  DocumentOf<typeof argument>,
  ReturnType<typeof firstDocuments>
>({
  name: "cordovaInitialData",
  schema: argument,
  isRead: true,
  authorizable: { loggedInOnly: false },
  mixins: [scoped],
  run() {
    return this.isSimulation ? {} : firstDocuments(new Viewer(this, this.userId));
  },
});
