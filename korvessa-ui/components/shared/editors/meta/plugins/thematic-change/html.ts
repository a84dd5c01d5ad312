/*
 * Creates rules and translates them to and from an hr element.
 */
import type { Rule } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import { writeElement } from "korvessa-ui/components/shared/editors/meta/serializers/markup";
import type { ThematicChange } from "korvessa-vendor/slate/nodes";

export const THEMATIC_CHANGE = "thematic-change";
export const THEMATIC_CHANGE_CLASS = "thematic-change-node";

/**
 * Slate wants at least one child in each element, so a rule holds an empty text.
 */
export const createRule = (): ThematicChange => ({ type: THEMATIC_CHANGE, children: [{ text: "" }] });

export const thematicChangeRule: Rule = {
  htmlSerialize: (node) =>
    node.type === THEMATIC_CHANGE ? writeElement("hr", { class: THEMATIC_CHANGE_CLASS }) : undefined,
  // The class has to match as a whole: an hr with a second class is not read as a rule.
  htmlDeserialize: (element) =>
    element.localName === "hr" && element.className === THEMATIC_CHANGE_CLASS ? createRule() : undefined,
};
