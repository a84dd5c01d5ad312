/*
 * Writes a flow node as a div whose first child is wrapped in a floating div, and reads the outer
 * div back into a node.
 */
import type { Rule } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import { writeElement, writeStyle } from "korvessa-ui/components/shared/editors/meta/serializers/markup";

export const FLOW = "flow";
export const FLOW_CLASS = "flow-node";

/** The first child floats; what follows runs beside it. */
export const flowRule: Rule = {
  // Without children `pivot` is "", and the floating div is still written, empty.
  htmlSerialize(node, [pivot = "", ...others]) {
    if (node.type !== FLOW) return undefined;
    const floating = writeElement("div", { class: "pivot", style: writeStyle({ float: node.flow }) }, pivot);
    return writeElement("div", { class: FLOW_CLASS, "data-flow": node.flow }, floating, ...others);
  },
  // `className` is compared whole, so a div with a second class is not matched. A missing
  // `data-flow` becomes "".
  htmlDeserialize: (element, next) =>
    element.localName === "div" && element.className === FLOW_CLASS
      ? { type: FLOW, flow: element.getAttribute("data-flow") ?? "", children: next(element.childNodes) }
      : undefined,
};
