/*
 * Turns a member's profile into the starting values of the edit forms: one set for the profile
 * itself, one for notifications. In the first, the named fields follow the spread of the
 * attributes, so they win over an attribute of the same name.
 */
import { toFormValues } from "korvessa-ui/components/forms/helpers/labels";
import type { PersonFormValues } from "korvessa-ui/components/people/edit/helpers";
import type { PartProps } from "korvessa-ui/components/widgets/person-edit/part-props";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { memberOf } from "korvessa-utilities/common/operation";
import { COMMUNICATION_PREFERENCES } from "korvessa-utilities/constants/notifications";
import { mapValues } from "korvessa-vendor/lodash";

type Profile = PartProps["profile"];

/** What the others read of a member, as its form begins. */
export const profileValues = (
  profile: Profile,
  attributes: PartProps["attributes"],
  labels: readonly RecordIn<"labels">[],
): PersonFormValues => ({
  profile: {
    ...Object.fromEntries(attributes.map(({ name = "" }) => [name, memberOf(profile, name)])),
    firstName: profile.firstName,
    lastName: profile.lastName,
    picture: { url: profile.picture?.url },
    _labels: toFormValues(labels),
  },
});

/** How many minutes ahead the server reminds those who have not chosen. */
const USUAL_MINUTES = 15;

/** Who has never chosen is told of everything. */
export function notificationValues({ membership }: Profile): PersonFormValues {
  // A member without a membership or preferences is read as having chosen nothing, and the
  // defaults below apply.
  const { email, push, all } = membership?.communicationPreferences ?? {};
  // Gives each known preference a default: true for a Boolean one, 15 for the others.
  const usual = mapValues(COMMUNICATION_PREFERENCES, ({ type }) => (type === Boolean ? true : USUAL_MINUTES));
  // Saved choices are spread last and so override the defaults: a saved false stays false. Only an
  // explicit isVisible of false hides the member.
  return {
    profile: {
      membership: {
        _isHidden: membership?.isVisible === false,
        communicationPreferences: {
          email: { disableAll: email?.disableAll ?? false },
          push: { disableAll: push?.disableAll ?? false },
          all: { ...usual, ...all },
        },
      },
    },
  };
}
