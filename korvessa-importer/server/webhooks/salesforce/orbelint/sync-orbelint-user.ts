/*
 * Writes a profile's values to the lead or contact that the person is at Salesforce.
 * `syncOrbelintUser` reads the values through the community's field map, and the entry of
 * `OBJECTS` for the mapped `type` turns them into the fields of that record.
 */
import {
  findCommunity,
  findPerson,
  outsideIdIn,
  type SyncParams,
} from "korvessa-importer/server/webhooks/records";
import { executeSync } from "korvessa-importer/server/webhooks/salesforce/salesforce-sync";
import type { Fields } from "korvessa-platform/ejson";
import { memberOf } from "korvessa-utilities/common/operation";
import { mapValues } from "korvessa-vendor/lodash";

/**
 * Returns the first link that contains the service's name in whatever case, unchanged. Anything
 * but a list counts as no links.
 */
const linkTo = (links: unknown, service: string): unknown =>
  (Array.isArray(links) ? links : []).find((link) => String(link).toLowerCase().includes(service));

/** What is written of a person, by the kind of record that they are there. */
const OBJECTS: Readonly<Record<string, (values: Readonly<Fields>) => Fields>> = {
  Lead: ({ firstName, lastName, companyName, title, email, phoneNumber }) => ({
    FirstName: firstName,
    LastName: lastName,
    Company: companyName,
    Title: title,
    Email: email,
    MobilePhone: phoneNumber,
  }),
  // The keys are those of the map, not the profile's own field names.
  Contact: (values) => ({
    FirstName: values["firstName"],
    LastName: values["lastName"],
    Biography__c: values["description"],
    Company_Organization__c: values["companyName"],
    Title: values["title"],
    Email: values["email"],
    MobilePhone: values["phoneNumber"],
    Facebook__c: linkTo(values["links"], "facebook"),
    LinkedIn__c: linkTo(values["links"], "linkedin"),
    Twitter__c: linkTo(values["links"], "twitter"),
    Relevant_ORBELINT_Chapter_s__c: values["orbelintChapters"],
  }),
};

const WITHOUT_ID = "Profile without external id can't execute sync.";

/** Brings the lead or contact behind a profile in line with it. */
export async function syncOrbelintUser({ communityId, document }: SyncParams): Promise<void> {
  if (!outsideIdIn(document)) throw new Error(WITHOUT_ID);
  const community = findCommunity({ communityId });
  const person = findPerson({ document });
  // The person's id is the one written to; that of the document only lets the call pass the first
  // check.
  const id = outsideIdIn(person);
  // Without an id each change would make a further record.
  if (!id) throw new Error(WITHOUT_ID);
  // Maps a name used in `OBJECTS` to a profile field: with `{ type: "kind" }` and a profile whose
  // `kind` is "Contact", `type` becomes "Contact".
  const map = community.salesforceIntegration?.orbelintSyncMap ?? {};
  // The primary address steps in only where the mapped field is itself called `email`.
  const valueOf = (field: string | undefined): unknown =>
    field && (memberOf(document, field) ?? (field === "email" ? person?.primaryEmail() : undefined));
  // A missing type becomes the text "undefined" and is refused below.
  const apiName = String(valueOf(map.type));
  // Looks at own keys only, as a kind such as "constructor" would otherwise find something
  // inherited.
  const describe = Object.hasOwn(OBJECTS, apiName) ? OBJECTS[apiName] : undefined;
  if (!describe) throw new Error(`A person is a "Lead" or a "Contact" there, not "${apiName}"`);
  // The links come straight from the document and win over a map entry of that name.
  const object = describe({ ...mapValues(map, valueOf), links: memberOf(document, "links") });
  await executeSync({ object, community, apiName, id });
}
