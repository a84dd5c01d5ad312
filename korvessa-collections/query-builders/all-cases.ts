import { communicationCases } from "korvessa-collections/query-builders/communication/cases";
import { communitiesCases } from "korvessa-collections/query-builders/communities/cases";
import { labelsCases } from "korvessa-collections/query-builders/labels/cases";
import { leadsCases } from "korvessa-collections/query-builders/leads/cases";
import { mapsCases } from "korvessa-collections/query-builders/maps/cases";
import { meetingsCases } from "korvessa-collections/query-builders/meetings/cases";
import { messagesCases } from "korvessa-collections/query-builders/messages/cases";
import { operationsCases } from "korvessa-collections/query-builders/operations-cases";
import { organizationsCases } from "korvessa-collections/query-builders/organizations/cases";
import { pagesCases } from "korvessa-collections/query-builders/pages/cases";
import { peopleCases } from "korvessa-collections/query-builders/people-cases";
import { profilesCases } from "korvessa-collections/query-builders/people/cases";
import { permissionsCases } from "korvessa-collections/query-builders/permissions/cases";
import { attributesCases } from "korvessa-collections/query-builders/profiles/cases";
import type { QueryCases } from "korvessa-collections/query-builders/query-cases";
import { locationsCases } from "korvessa-collections/query-builders/resources/cases";

/** The examples of all sets, which the tests ask of the store and of the browser's cache. */
export const allCases: readonly QueryCases[] = [
  ...communicationCases,
  ...communitiesCases,
  ...labelsCases,
  ...leadsCases,
  ...mapsCases,
  ...meetingsCases,
  ...messagesCases,
  ...operationsCases,
  ...organizationsCases,
  ...pagesCases,
  ...peopleCases,
  ...permissionsCases,
  ...attributesCases,
  ...profilesCases,
  ...locationsCases,
];
