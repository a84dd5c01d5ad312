/*
 * Describes a notification as it is handed to the list that shows it, with functions and elements
 * among its values. Since the schema has no type of its own for those, such fields accept anything
 * and leave the decision to a check function, which returns undefined for a good value and the
 * name of the fault otherwise. The TypeScript type is derived from the same schema, so the two
 * cannot drift apart.
 */
import { Any, type DocumentOf, type FieldContext, schema } from "korvessa-platform/schema/schema";
import { identifiable } from "korvessa-schema/types/helpers";
import { text } from "korvessa-schema/types/optional";
import timestamps from "korvessa-schema/types/timestamps";
import { FLASH_ALERT, FLASH_INFO, FLASH_SUCCESS, FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { NOTIFICATION_ACTIONS, TYPES } from "korvessa-utilities/constants/notifications";
import { valuesOf } from "korvessa-utilities/constants/table";
import { isValidElement } from "korvessa-vendor/react";

/**
 * Lets undefined through, so a missing handler is no fault; null or a text such as "alert()" gives
 * expectedType.
 */
const isHandler = ({ value }: FieldContext): string | undefined =>
  value === undefined || typeof value === "function" ? undefined : "expectedType";

const handler = { type: Any, optional: true, custom: isHandler } as const;

/**
 * The sentences returned here become the type of the reported fault, and the tests compare them
 * word for word.
 */
function isShown({ value }: FieldContext): string | undefined {
  // Texts are settled here, the empty one as a fault, and never reach the element check; a number
  // such as 5 does and fails there.
  if (typeof value === "string") return value === "" ? "Invalid string for description" : undefined;
  return isValidElement(value) ? undefined : "Not a valid react element.";
}

/**
 * A button needs its text; the key has nothing to do with the imported text helper, which is
 * spread into type below.
 */
const action = schema({
  text: String,
  onClick: handler,
  type: { ...text, allowedValues: valuesOf(NOTIFICATION_ACTIONS) },
});

/**
 * A notification, campaign or flash as the list of notifications shows it. It is checked as it is: cleaning
 * would take handlers out of an element.
 */
const builtNotificationSchema = identifiable()
  .extend(
    schema({
      type: {
        type: String,
        allowedValues: [...valuesOf(TYPES), FLASH_INFO, FLASH_SUCCESS, FLASH_WARNING, FLASH_ALERT],
      },
      headerIcon: text,
      headerText: text,
      icon: text,
      title: String,
      /** A text or an element. */
      description: { type: Any, custom: isShown },
      /** The sender's picture. */
      avatarUrl: text,
      image: text,
      isUnread: Boolean,
      onClick: handler,
      onDismiss: handler,
      actions: { type: Array, optional: true },
      "actions.$": action,
      redirectTo: text,
      duration: { type: Number, optional: true },
      redirectShouldOpenOnNewTab: { type: Boolean, optional: true },
      dataCy: text,
    }),
  )
  .extend(timestamps);

export type BuiltNotification = DocumentOf<typeof builtNotificationSchema>;

export default builtNotificationSchema;
