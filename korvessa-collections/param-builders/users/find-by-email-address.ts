import email from "korvessa-schema/types/helpers/email";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Without an address only users with an empty one, never all. */
export default paramBuilder(email(), ({ email: address = "" }) => ({ "emails.address": address }));
