import { handlingFiles } from "korvessa-api/api/files/methods/rights";
import { destroyable, scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import type { Scope } from "korvessa-schema/types/helpers/method-create";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Argument = Scope & { ids?: string[] | undefined; includingAccount?: boolean | undefined };

/** Marks files as removed. */
const destroy = new ValidatedMethod<Argument, void>({
  name: "files#destroy",
  validate: null,
  mixins: [destroyable(COLLECTIONS_NAMES.FILES, { defer: true, skipJob: true }), handlingFiles, scoped],
});

export default destroy;
