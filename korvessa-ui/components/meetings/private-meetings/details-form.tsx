/*
 * Draws the last form of a private meeting: place and general questions in one half, the
 * description in the other. The attributes are split and adapted on each drawing, then handed to
 * two field groups that share their settings. Values and submission belong to the caller, which
 * passes in change, submit and the state of the form.
 */
import { ButtonBar } from "korvessa-ui/components/forms/formatted/labeled/button-bar";
import type { ChosenSlot } from "korvessa-ui/components/meetings/private-meetings/helpers";
import { answerChecks } from "korvessa-ui/components/shared/attributes/answer-checks";
import { AttributeFields } from "korvessa-ui/components/shared/attributes/attribute-fields";
import { TextEditor } from "korvessa-ui/components/shared/attributes/fields/text-editor";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { LocationField } from "korvessa-ui/containers/shared/resources/locations/location-field";
import { useFocusInPlace } from "korvessa-ui/hooks/use-focus-return";
import { clone, partition } from "korvessa-vendor/lodash";
import type { SyntheticEvent } from "korvessa-vendor/react";

export type DetailsFormProps = Readonly<{
  attributes?: readonly RecordIn<"profiles-attributes">[] | undefined;
  attributeWidgetConfigs?: readonly RecordIn<"widgetConfigs">[] | undefined;
  change: (field: string, value: unknown) => void;
  /**
   * Both prohibitions default to false, so a caller that passes neither gets free entry as well as
   * reservable places.
   */
  disallowPrivateMeetingCustomLocations?: boolean | undefined;
  disallowPrivateMeetingReservableLocations?: boolean | undefined;
  goBack: () => void;
  isEditing?: boolean | undefined;
  location?: RecordIn<"resources-locations"> | undefined;
  pristine: boolean;
  styleName: StyleName;
  submit: (event?: SyntheticEvent<HTMLElement>) => void;
  submitting: boolean;
  timeSlot?: ChosenSlot | undefined;
  recipientsIds?: readonly string[] | undefined;
}>;

const FIELDS = { RichText: TextEditor };

/** Nobody answers an invitation that does not say what it is about. */
const VALIDATIONS = {
  // Undefined means that the answer is valid. A subject of blanks such as "  " is trimmed to
  // nothing and gets the message, as does a value that is not a text.
  name: (value: unknown) =>
    typeof value === "string" && value.trim() ? undefined : "Say what the meeting is about",
};

/** What a private meeting is about, and where it takes place. */
export function DetailsForm({
  attributes = [],
  attributeWidgetConfigs,
  change,
  disallowPrivateMeetingCustomLocations = false,
  disallowPrivateMeetingReservableLocations = false,
  goBack,
  isEditing = false,
  location,
  pristine,
  styleName,
  submit,
  submitting,
  timeSlot,
  recipientsIds = [],
}: DetailsFormProps) {
  // The form has a tabIndex of -1, so a script can focus it although the Tab key does not stop
  // there.
  const formRef = useFocusInPlace<HTMLFormElement>(true);
  // The split goes by name. Without a description attribute the first list is empty and the others
  // are unaffected.
  const [description, others] = partition(attributes, { name: "description" });
  // Both halves get the same settings, so a field behaves alike wherever it stands. The fixed
  // rules are spread last: the one for the name replaces a check of the same key made from the
  // attributes.
  const common = {
    change,
    customFields: FIELDS,
    fieldClassName: "",
    formPrefix: "",
    validations: { ...answerChecks(attributes), ...VALIDATIONS },
    hideColorSelection: true,
    widgetConfigs: attributeWidgetConfigs,
  };
  // A short form needs no headings for its groups, and every invitation a subject.
  const subject = { label: "Subject", hideFromAppForms: false };
  // Each attribute is copied first, because the assignment would otherwise change the caller's
  // record. For attributes other than the name the last argument is false, which Object.assign
  // skips: they lose just their group, while the name also gets its label and is shown.
  const named = others.map((attribute) =>
    Object.assign(clone(attribute), { group: "" }, attribute.name === "name" && subject),
  );
  // The place disappears only when both kinds are forbidden. If just custom ones are, the field
  // stays, without free entry but with reservable places.
  const hasLocation = !disallowPrivateMeetingCustomLocations || !disallowPrivateMeetingReservableLocations;
  // The browser's own checks are off, so submitting reaches the handler and the rules above give
  // the messages. A time that belongs to no slot set is withheld from the location field;
  // repeating timeSlotSetId in the copy tells the type checker that it is present.
  return (
    <form
      ref={formRef}
      tabIndex={-1}
      aria-label="Details"
      noValidate
      onSubmit={submit}
      data-cy="private-meeting-details"
    >
      <div {...styleName("columns")}>
        <div {...styleName("half")}>
          {hasLocation && (
            <LocationField
              allowFreeEntry={!disallowPrivateMeetingCustomLocations}
              includeReservable={!disallowPrivateMeetingReservableLocations}
              location={location}
              timeSlot={
                timeSlot?.timeSlotSetId ? { ...timeSlot, timeSlotSetId: timeSlot.timeSlotSetId } : undefined
              }
              recipientsIds={recipientsIds}
            />
          )}
          <AttributeFields {...common} attributes={named} />
        </div>
        <div {...styleName("half")}>
          <AttributeFields {...common} attributes={description} />
        </div>
      </div>
      <ButtonBar
        styleName={styleName}
        submitButtonLabel={isEditing ? "Save" : "Send Invitation"}
        cancelButtonLabel={isEditing ? "Back" : "Cancel"}
        canSave={!pristine}
        disabled={submitting}
        submitButtonLoading={submitting}
        onCancel={goBack}
      />
    </form>
  );
}
