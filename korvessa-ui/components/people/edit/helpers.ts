import appActions from "korvessa-ui/actions/app-actions";
import {
  existingLabelIds,
  updatedLabels,
} from "korvessa-ui/components/forms/helpers/labels/from-form-values";
import type { LabelFormValues } from "korvessa-ui/components/forms/helpers/labels/from-form-values";
import type { AppDispatch } from "korvessa-ui/store-state";
import { memberOf } from "korvessa-utilities/common/operation";
import { isEmpty, isEqual, isPlainObject } from "korvessa-vendor/lodash";

type Fields = Readonly<Record<string, unknown>>;
type Picture = Readonly<{ url?: string | null | undefined }>;

/** What somebody can change of their own profile, as its form holds it. */
export type PersonFormValues = Readonly<{
  profile?: Fields & Readonly<{ picture?: Picture; membership?: Fields; _labels?: LabelFormValues }>;
  oldPassword?: string | null;
  newPassword?: string | null;
}>;

type Context = Readonly<{
  /** Whose password it is. */
  user?: Readonly<{ _id: string }> | null | undefined;
  /** The picture that the profile has. */
  photo?: Picture | null | undefined;
  /** The address of the one that takes its place; null for none. */
  profilePhoto?: string | null | undefined;
  /** Sends fields of the profile. */
  saveValues: (profile: Fields) => Promise<unknown>;
}>;

const isFields = (value: unknown): value is Fields => isPlainObject(value);

/** What differs from before, as deep as objects go. */
export function changesSince(before: unknown, fields: Fields): Fields {
  const changed = Object.entries(fields).flatMap(([name, value]): [string, unknown][] => {
    const old = memberOf(before, name);
    if (isEqual(value ?? null, old ?? null)) return [];
    // Nothing in the place of something takes it away.
    if (!isFields(value) || (isEmpty(value) && !isEmpty(old))) return [[name, value]];
    const inner = changesSince(old, value);
    return Object.keys(inner).length > 0 ? [[name, inner]] : [];
  });
  return Object.fromEntries(changed);
}

/** Labels are stored by their ids; those that were made in the form have none yet. */
const labelFields = (labels: LabelFormValues | undefined): Fields =>
  labels ? { labelsIds: existingLabelIds(labels), _updatedLabels: updatedLabels(labels) } : {};

/** A new picture is kept for the community before the profile refers to it. */
const photoFields = (photo: Context["photo"], chosen: Context["profilePhoto"]): Fields => {
  if (chosen === undefined || (chosen ?? "") === (photo?.url ?? "")) return {};
  return chosen ? { profilePhoto: chosen } : { picture: {} };
};

/** Saves what somebody has changed of themselves. What is refused stands at its field. */
export async function saveForm(
  { profile = {}, oldPassword, newPassword }: PersonFormValues,
  dispatch: AppDispatch,
  { user, photo, profilePhoto, saveValues }: Context,
): Promise<void> {
  if (newPassword && user) {
    const change = { oldPassword: oldPassword ?? undefined, newPassword, userId: user._id };
    try {
      await dispatch(appActions.getAction("user", "changePassword")(change, {}));
    } catch (error) {
      throw typeof error === "string" ? { oldPassword: error } : error;
    }
  }
  const { picture: _, _labels, ...fields } = profile;
  const changes = { ...fields, ...labelFields(_labels), ...photoFields(photo, profilePhoto) };
  if (Object.keys(changes).length > 0) await saveValues(changes);
}
