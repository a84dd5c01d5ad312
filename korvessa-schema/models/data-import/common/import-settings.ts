import { change, type FieldContext, Id, schema } from "korvessa-platform/schema/schema";
import { flag, text } from "korvessa-schema/types/optional";

/** Compared with now, not with the start of the server, which may lie weeks back. */
const isToCome = ({ value }: FieldContext): string | undefined =>
  value instanceof Date && value.getTime() < Date.now() ? "minDate" : undefined;

/** Which rows an import takes, which records it removes, and how it reads dates. */
const importSettingsSchema = schema({
  stopImportsAfter: { type: Date, optional: true, custom: isToCome },
  campaignTemplateId: { ...Id, optional: true },
  applyRemoveCriteria: flag,
  removeCriteriaCheckOperation: text,
  removeCriteriaFieldName: text,
  removeCriteriaFieldValue: text,
  applyImportCriteria: flag,
  importCriteriaCheckOperation: text,
  importCriteriaFieldName: text,
  importCriteriaOperation: text,
  importCriteriaFieldValue: text,
  /** Takes away what a list no longer names, also where that is most of it. */
  acceptsLosses: flag,
  settings: { type: Object, optional: true },
  dateTimeFormat: text,
  timeZone: text,
});

export default importSettingsSchema;

/** The settings with which a run was made. The time after which there is no other may have passed since. */
export const usedImportSettingsSchema = change(importSettingsSchema, { stopImportsAfter: { custom: [] } });
