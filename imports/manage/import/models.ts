import { DATA_MODEL_NAMES } from "korvessa-utilities/constants/data-import";

/** What a list can become, by the names that the command takes. */
export const MODELS = {
  people: DATA_MODEL_NAMES.PEOPLE,
  organizations: DATA_MODEL_NAMES.ORGANIZATIONS,
  agenda: DATA_MODEL_NAMES.AGENDA,
  "agenda-parents": DATA_MODEL_NAMES.AGENDA_PARENTS,
  "private-meetings": DATA_MODEL_NAMES.PRIVATE_MEETINGS,
} as const;

export type ModelName = keyof typeof MODELS;
