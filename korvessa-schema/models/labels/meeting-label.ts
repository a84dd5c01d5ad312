import { virtual } from "korvessa-schema/utils/custom";

/** What only labels of meetings have. */
const meetingLabelFields = {
  /** A member keeps only one meeting with this label in their agenda. */
  isExclusiveOnMyAgenda: { type: Boolean, optional: true },
  /** Adds the label to those that its attribute suggests. */
  addToAttributeSuggestedLabels: { type: Boolean, optional: true, ...virtual() },
} as const;

export default meetingLabelFields;
