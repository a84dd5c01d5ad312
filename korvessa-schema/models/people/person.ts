import { change, type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { accountOwned, email, timeZone } from "korvessa-schema/types/helpers";
import removable from "korvessa-schema/types/removable";
import sampleData from "korvessa-schema/types/sample-data";
import streetAddress from "korvessa-schema/types/street-address";
import timestamps from "korvessa-schema/types/timestamps";
import { virtual } from "korvessa-schema/utils/custom";
import essentials from "./essentials";
import membershipSchema from "./membership";

const own = { optional: true, readers: "owner" } as const;

/** A user as a human being, once for all events of an account. */
const personSchema = schema(
  {
    /** Badges carry this id as their code, so others don't get it. */
    userId: { ...Id, readers: "owner" },
    address: { type: streetAddress, ...own },
    /** From a hash an address can be guessed. */
    emailHash: { type: String, ...own },
    membership: { type: membershipSchema, defaultValue: {} },
    closedHelpBoxes: { type: Array, ...own, defaultValue: [] },
    "closedHelpBoxes.$": String,
    /** These travel with a write of the person, as `_email` does, and are kept elsewhere. */
    _profile: { type: Object, blackbox: true, optional: true, ...virtual() },
    _password: { type: String, optional: true, trim: false, ...virtual() },
  },
  "everyone",
)
  .extend(change(email("_email"), { _email: virtual() }))
  .extend(essentials)
  .extend(sampleData)
  .extend(timestamps)
  .extend(accountOwned())
  .extend(removable)
  .extend(change(timeZone("timeZone", { optional: true }), { timeZone: own }));

export type Person = DocumentOf<typeof personSchema>;

export default personSchema;
